import { installPackages, startApp } from './prepare.mjs'

installPackages()
const stop = startApp()
process.on('SIGINT', stop)
process.on('SIGTERM', stop)

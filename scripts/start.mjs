import { installPackages, startApp } from './prepare.mjs'

installPackages()
const stop = await startApp()
process.on('SIGINT', stop)
process.on('SIGTERM', stop)

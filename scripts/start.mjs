import { installPackages, start } from './prepare.mjs'

installPackages()
process.env.VITE_BUILD_ENV = 'local'
const children = [start('server/main.ts'), start('node_modules/vite/bin/vite.js', '--clearScreen', 'false')]
const stop = () => children.forEach((child) => child.kill())
children.forEach((child) => child.on('exit', stop))
process.on('SIGINT', stop)
process.on('SIGTERM', stop)

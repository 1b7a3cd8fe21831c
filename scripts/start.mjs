import { answers, APP_PORT, SERVER_PORT } from './ports.mjs'
import { installPackages, startApp } from './prepare.mjs'

installPackages()
const stop = await startApp()
process.on('SIGINT', stop)
process.on('SIGTERM', stop)

const [app, server] = [APP_PORT, SERVER_PORT].map((port) => `http://localhost:${port}`)
if ((await answers(`${server}/app/health`)) && (await answers(app)))
  console.log(`\nOpen ${app} and sign in as robin@example.com, with the password Quiet-River-7.`)

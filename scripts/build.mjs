import { installPackages, run } from './prepare.mjs'

installPackages()
process.exitCode = await run(['node_modules/vite/bin/vite.js', 'build'], { VITE_BUILD_ENV: 'prod' })

import { SERVER_HOST } from '../scripts/ports.mjs'
import { startServer } from './server.ts'

// For journeys: everything in memory, and tests may ask for faults.
const testing = process.argv.includes('--memory')
const { address, close } = await startServer(testing ? { testing } : { file: 'data/tarnwick.sqlite' })
console.log(`The server answers at ${address}`)
if (SERVER_HOST !== 'localhost') console.log(`Every device of this network can ask it, as ${SERVER_HOST}.`)
process.on('SIGTERM', () => void close())
process.on('SIGINT', () => void close())

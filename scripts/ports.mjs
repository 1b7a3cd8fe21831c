import { connect } from 'node:net'

/** Several copies start and test side by side when each has ports of its own in its environment. */
export const APP_PORT = Number(process.env.APP_PORT ?? 8100)
export const SERVER_PORT = Number(process.env.SERVER_PORT ?? 18080)
export const CONTENT_PORT = Number(process.env.CONTENT_PORT ?? 9080)
/** By which the app finds the server: a phone in the same network needs the name of this computer. */
export const SERVER_HOST = process.env.SERVER_HOST ?? 'localhost'

/** Whether nothing answers there. */
export function isFree(port) {
  return new Promise((resolve) => {
    const socket = connect(port, 'localhost')
    socket.on('error', () => resolve(true))
    socket.on('connect', () => {
      socket.destroy()
      resolve(false)
    })
  })
}

/** Whether something answers at that address before two minutes have gone, or this process has to end. */
export async function answers(address) {
  for (const end = Date.now() + 120_000; process.exitCode === undefined && Date.now() < end;) {
    if (await fetch(address).catch(() => undefined)) return true
    await new Promise((resolve) => setTimeout(resolve, 200))
  }
  return false
}

/** Three ports of one's own, as the environment names them. */
export async function freePorts() {
  // Below those that systems hand out by themselves.
  const first = 20_000 + 3 * Math.floor(Math.random() * 3000)
  const ports = [first, first + 1, first + 2]
  const areFree = await Promise.all(ports.map(isFree))
  if (areFree.includes(false)) return freePorts()
  return { APP_PORT: ports[0], SERVER_PORT: ports[1], CONTENT_PORT: ports[2] }
}

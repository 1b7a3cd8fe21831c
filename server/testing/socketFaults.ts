import type { WebSocket } from 'ws'
import type { Member } from '../account/members.ts'

/**
 * What a test asks of a member's sockets. `closed` ends those that are open, and `refused` the next openings
 * too, until another order; those that are `silent` stay open and carry nothing; `repeated` sends each frame
 * twice, and `swapped` every two in the wrong order.
 */
export type SocketFault = 'closed' | 'refused' | 'silent' | 'repeated' | 'swapped' | 'none'

const faults = new Map<number, SocketFault>()
const open = new Map<WebSocket, number>()

export function orderSocketFault(memberId: number, fault: SocketFault) {
  faults.set(memberId, fault)
  if (fault !== 'closed' && fault !== 'refused') return
  for (const [socket, id] of open) if (id === memberId) socket.close()
}

export function refusesSockets({ id }: Member) {
  return faults.get(id) === 'refused'
}

/** Only sockets that were open when silence was ordered are silent: a new one works. */
export function letTestsDisturb(socket: WebSocket, { id }: Member) {
  const send = socket.send.bind(socket) as (text: string) => void
  let waiting: string | undefined
  open.set(socket, id)
  socket.on('close', () => open.delete(socket))
  if (faults.get(id) === 'silent') faults.delete(id)

  socket.send = (text: string) => {
    const fault = faults.get(id)
    if (fault === 'silent') return
    if (fault === 'repeated') send(text)
    if (fault !== 'swapped') return send(text)
    if (waiting === undefined) {
      waiting = text
    } else {
      send(text)
      send(waiting)
      waiting = undefined
    }
  }
}

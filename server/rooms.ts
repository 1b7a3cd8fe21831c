import type { WebSocket } from 'ws'
import type { Member } from './account/members.ts'

const rooms = new Map<string, Map<WebSocket, number>>()

/** Whoever listens there gets what is sent to it, until the socket closes. `left` is called then. */
export function joinRoom(name: string, socket: WebSocket, { id }: Member, left = () => {}) {
  const room = rooms.get(name) ?? new Map<WebSocket, number>()
  rooms.set(name, room.set(socket, id))
  socket.on('close', () => {
    room.delete(socket)
    if (room.size === 0) rooms.delete(name)
    left()
  })
}

/** To everybody there, or to those whose ids pass. */
export function sendToRoom(name: string, frame: object, isFor: (memberId: number) => boolean = () => true) {
  const text = JSON.stringify(frame)
  for (const [socket, memberId] of rooms.get(name) ?? []) if (isFor(memberId)) socket.send(text)
}

/** The ids of those who listen there, each once. */
export function membersIn(name: string) {
  return [...new Set(rooms.get(name)?.values())]
}

/** For somebody who has no business there any more. */
export function closeRoomTo(memberId: number, name: string) {
  for (const [socket, id] of rooms.get(name) ?? []) if (id === memberId) socket.close()
}

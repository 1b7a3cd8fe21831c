import { expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { Environment } from '../core/environmentService.ts'
import type { LocalTrack, RoomClient } from './videoRoom.ts'
import { VideoRoomsService } from './videoRoomsService.ts'

const client: Pick<RoomClient, 'join'> = {
  async join(_pass, host) {
    host.show(['somebody', 'practitioner'].map((identity) => ({ id: identity, identity, tracks: [] })))
    return () => {}
  },
}
vi.mock('./loopbackRoom.ts', () => ({ client }))

it.each<[string, LocalTrack[] | undefined, string[]]>([
  ['who only watches', undefined, ['practitioner']],
  ['who is seen, too', [], ['somebody', 'practitioner']],
])('shows a member %s whom they came for', async (_, tracks, expected) => {
  Object.assign(service(Environment), { hasLoopbackRooms: true })
  const room = service(VideoRoomsService).connectToRoom('TWILIO', { token: '' }, () => {}, tracks)
  await vi.waitFor(() => expect(room.people.map(({ id }) => id)).toEqual(expected))
})

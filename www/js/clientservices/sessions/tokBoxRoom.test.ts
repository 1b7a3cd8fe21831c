/*
 * Joins a `VideoRoom` through the client with a mocked vendor library, and checks what the room
 * makes of the session's events. `open` returns the fake session with the room and its notices. A
 * test first ends the connecting with `finish`, with or without an error, and then emits events on
 * the session or its subscriber.
 */
import { EventEmitter } from 'node:events'
import { expect, it, vi } from 'vitest'
import { client } from './tokBoxRoom.ts'
import { VideoRoom, type RoomNotice } from './videoRoom.ts'

class Session extends EventEmitter {
  readonly subscriber = new EventEmitter()
  /**
   * Does nothing until `connect` puts the client's callback here. The tests call it right after
   * `open`, so connecting has to begin while the room is being made.
   */
  finish: (error?: { name: string; message: string }) => void = () => {}
  readonly subscribe = vi.fn(() => this.subscriber)
  readonly connect = vi.fn((_token: string, finish: typeof this.finish) => (this.finish = finish))
  readonly disconnect = vi.fn()
}

/**
 * `vi.mock` is moved above the imports, so what its factory uses must be hoisted too.
 */
const vendor = vi.hoisted(() => ({ initSession: vi.fn(), on: vi.fn(), unblockAudio: vi.fn(async () => {}) }))
vi.mock('@opentok/client', () => ({ default: vendor }))
vi.stubGlobal('Audio', class {})

function open() {
  const session = new Session()
  vendor.initSession.mockReturnValue(session)
  const notices: RoomNotice[] = []
  const pass = { token: 'pass', apiKey: 'key', sessionId: 'session' }
  const room = new VideoRoom(
    (host) => client.join(pass, host),
    (notice) => notices.push(notice),
  )
  return { session, room, notices, lastNotice: () => notices.at(-1) }
}

it('shows the coach while a stream lasts, and what of it is on', async () => {
  const { session, room, lastNotice } = open()
  session.finish()
  expect(room.state).toBe('joined')
  const stream = { streamId: 'coach', hasAudio: true, hasVideo: true }
  session.emit('streamCreated', { stream })
  // A stream alone shows nobody; the person appears once there is a video element.
  expect(room.people).toMatchObject([])
  const element = Object.assign(new EventTarget(), { srcObject: { id: 'direct' } })
  session.subscriber.emit('videoElementCreated', { element })
  const place = { srcObject: null as unknown }
  // A function, because the track has to be read afresh after each event.
  const picture = () => room.people[0]!.tracks[0]!
  picture().attach(place as HTMLVideoElement)
  expect(place.srcObject).toBe(element.srcObject)
  // Another id: it is attached anew.
  const { id } = picture()
  // The element stays the same and only its source changes. The new id is what tells a screen that
  // the old attachment no longer holds.
  element.srcObject = { id: 'by the service' }
  element.dispatchEvent(new Event('loadedmetadata'))
  expect(picture().id).not.toBe(id)
  // Switching the video off keeps the track in the list and changes only `isEnabled`.
  stream.hasVideo = false
  session.emit('streamPropertyChanged', { stream })
  expect(room.people[0]).toMatchObject({
    identity: 'practitioner',
    tracks: [
      { kind: 'video', isEnabled: false },
      { kind: 'audio', isEnabled: true },
    ],
  })

  session.subscriber.emit('audioBlocked')
  expect(room.isSoundHeldBack).toBe(true)
  await room.playSound()
  expect([vendor.unblockAudio.mock.calls.length, room.isSoundHeldBack]).toEqual([1, false])

  session.emit('sessionReconnecting')
  expect(room.state).toBe('reconnecting')
  session.emit('sessionReconnected')
  session.emit('streamDestroyed', { stream })
  expect([room.state, room.people]).toEqual(['joined', []])
  session.emit('sessionDisconnected', { reason: 'networkDisconnected' })
  // The reason of the disconnect arrives as the name of the error.
  expect(lastNotice()).toMatchObject({ type: 'disconnected', error: { name: 'networkDisconnected' } })
})

it('tells why it cannot connect; a session that connects too late is left', async () => {
  const offline = open()
  offline.session.finish({ name: 'OT_NOT_CONNECTED', message: 'offline' })
  await vi.waitFor(() =>
    expect(offline.lastNotice()).toMatchObject({ type: 'failed', error: { name: 'OT_NOT_CONNECTED' } }),
  )
  const late = open()
  // Leaves while connecting is still under way. When it succeeds afterwards, the session has to be
  // disconnected, or it would stay open without a room.
  late.room.leave()
  late.session.finish()
  await vi.waitFor(() => expect(late.session.disconnect).toHaveBeenCalled())
})

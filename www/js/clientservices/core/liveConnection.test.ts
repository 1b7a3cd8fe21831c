import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { broadcast, forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { switchNetwork } from '../../testing/runningApp.ts'
import type { LiveReader } from './liveConnection.ts'
import { LiveConnections } from './liveConnections.ts'
import { TokenService } from './tokenService.ts'

/** Does only what a test makes it do. */
class ScriptedSocket {
  static all: ScriptedSocket[] = []
  static answersPings = true
  readonly sent: string[] = []
  readonly url: string
  isClosed = false
  onopen = () => {}
  onmessage: (event: { data: unknown }) => void = () => {}
  onclose = () => {}

  constructor(url: string) {
    this.url = url
    ScriptedSocket.all.push(this)
  }

  send(text: string) {
    this.sent.push(text)
    if (text === 'ping' && ScriptedSocket.answersPings) this.onmessage({ data: 'pong' })
  }

  close() {
    this.isClosed = true
  }
}

const latest = () => ScriptedSocket.all.at(-1)!
const count = () => ScriptedSocket.all.length
const seconds = (many: number) => vi.advanceTimersByTimeAsync(many * 1000)
const frame = (number: number) => ({ data: JSON.stringify({ number }) })

interface Numbered {
  number: number
}

function read(reader: Partial<LiveReader<Numbered>> = {}, path = '/chat/group/5') {
  const received: number[] = []
  const connection = service(LiveConnections).to<Numbered, 'typing'>(path, { pings: true })
  const stop = connection.read({ frame: ({ number }) => received.push(number), ...reader })
  return { connection, received, stop }
}

beforeEach(async () => {
  vi.useFakeTimers()
  vi.spyOn(Math, 'random').mockReturnValue(0)
  vi.stubGlobal('WebSocket', ScriptedSocket)
  Object.assign(ScriptedSocket, { all: [], answersPings: true })
  forgetServices()
  forgetListeners()
  await switchNetwork(true)
  service(TokenService).update('secret')
})
afterEach(() => {
  service(LiveConnections).logout()
  vi.useRealTimers()
  vi.unstubAllGlobals()
})

it('opens with the first reader, hands frames to all, and closes soon after the last', async () => {
  const [one, other] = [read(), read()]
  expect(ScriptedSocket.all.map(({ url }) => url)).toEqual([
    expect.stringMatching(/\/chat\/group\/5\?token=secret$/),
  ])
  expect(one.connection.send('typing')).toBe(false)
  latest().onopen()
  expect(one.connection.send('typing')).toBe(true)
  expect(latest().sent).toEqual(['ping', 'typing'])

  latest().onmessage(frame(1))
  for (const data of ['pong', '{broken', new Uint8Array(1)]) latest().onmessage({ data })
  other.stop()
  latest().onmessage(frame(2))
  expect([one.received, other.received]).toEqual([[1, 2], [1]])

  one.stop()
  await seconds(4)
  const next = read()
  await seconds(6)
  expect(latest().isClosed).toBe(false)
  next.stop()
  await seconds(6)
  expect([latest().isClosed, count()]).toEqual([true, 1])
})

it('comes back at once, then after growing pauses, and at once again after a good time', async () => {
  read()
  for (const pause of [0, 1, 2, 4, 8, 15, 30, 30]) {
    const before = count()
    latest().onclose()
    if (pause) {
      await seconds(pause - 0.1)
      expect(count()).toBe(before)
    }
    await seconds(0.1)
    expect(count()).toBe(before + 1)
  }
  latest().onopen()
  await seconds(11)
  latest().onclose()
  await seconds(0)
  expect(count()).toBe(10)
})

it('replaces a socket that does not open or falls silent, and lets nothing of it through', async () => {
  const { received } = read()
  await seconds(10.1)
  expect(count()).toBe(2)
  latest().onopen()
  const silent = latest()
  ScriptedSocket.answersPings = false
  await seconds(20)
  expect(silent.sent).toEqual(['ping', 'ping'])
  await seconds(11)
  expect([silent.isClosed, count()]).toEqual([true, 3])
  silent.onmessage(frame(1))
  silent.onclose()
  await seconds(0)
  expect([received, count()]).toEqual([[], 3])
})

it('keeps the socket of a server that never answers pings, and asks it now and then', async () => {
  ScriptedSocket.answersPings = false
  const catchUp = vi.fn(async () => {})
  read({ catchUp })
  latest().onopen()
  await seconds(61)
  expect([count(), catchUp.mock.calls.length]).toEqual([1, 3])
})

it('lets its readers catch up after every opening, until that succeeds', async () => {
  const catchUp = vi.fn(async () => {})
  read({ catchUp })
  latest().onopen()
  expect(catchUp).toHaveBeenCalledTimes(1)
  catchUp.mockRejectedValueOnce(undefined)
  latest().onclose()
  await seconds(0)
  latest().onopen()
  expect(catchUp).toHaveBeenCalledTimes(2)
  await seconds(30)
  expect(catchUp).toHaveBeenCalledTimes(3)
  const { stop } = read({ catchUp })
  expect(catchUp).toHaveBeenCalledTimes(4)
  stop()
})

it('asks every half minute where no socket can be had', async () => {
  service(TokenService).update('notsecure')
  const catchUp = vi.fn(async () => {})
  read({ catchUp })
  await seconds(61)
  expect([count(), catchUp.mock.calls.length]).toEqual([0, 2])
})

it('rests offline and out of sight, unless it is to go on, and begins anew on another network', async () => {
  read()
  const session = service(LiveConnections).to<Numbered>('/video/7', { staysInBackground: true })
  session.read({ frame: () => {} })
  const [chat, video] = ScriptedSocket.all
  ScriptedSocket.all.forEach((socket) => socket.onopen())
  broadcast('event:appPaused')
  broadcast('event:online')
  await seconds(60)
  expect([chat!.isClosed, video!.isClosed, count()]).toEqual([true, false, 2])
  broadcast('event:appResumed')
  expect(count()).toBe(3)

  await switchNetwork(false)
  await seconds(60)
  expect([video!.isClosed, count()]).toEqual([true, 3])
  await switchNetwork(true)
  expect(count()).toBe(5)
  broadcast('event:networkSwitched')
  expect(count()).toBe(7)
})

it('ends at the sign-out, for good', async () => {
  const { received, stop } = read()
  latest().onopen()
  service(LiveConnections).logout()
  latest().onmessage(frame(1))
  latest().onclose()
  stop()
  broadcast('event:appResumed')
  await seconds(60)
  expect([received, latest().isClosed, count()]).toEqual([[], true, 1])
})

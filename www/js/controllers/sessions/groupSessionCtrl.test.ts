import { afterEach, beforeEach, expect, test, vi } from 'vitest'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { CoachChatService } from '../../clientservices/sessions/coachChatService.ts'
import { VideoRoom, type RoomHost, type RoomTrack } from '../../clientservices/sessions/videoRoom.ts'
import { VideoRoomsService } from '../../clientservices/sessions/videoRoomsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { GroupSessionCtrl } from './groupSessionCtrl.ts'

const phone = vi.hoisted(() => ({ onPhone: false }))
vi.mock('../../platform/phone.ts', () => phone)
vi.stubGlobal('Audio', class {})

const MINUTE = 60_000
const NOW = Date.parse('2027-03-01T18:00Z')
const appointment = (changes: Partial<Appointment> = {}) =>
  ({
    ...{ id: 5, appointmentType: 'GROUP_SESSION', startTime: NOW, duration: 30, endTime: NOW + 30 * MINUTE },
    room: { roomType: 'TWILIO', groupId: 9 },
    ...changes,
  }) as Appointment

let screen: GroupSessionCtrl
let room: RoomHost | undefined
const hasLeft = vi.fn()
let token: Promise<unknown>

/** The coach sends these, each on or off. */
function show(tracks?: Partial<Record<RoomTrack['kind'], boolean>>) {
  const sent = Object.entries(tracks ?? {}).map(([kind, isEnabled]) => ({
    ...{ id: kind, kind: kind as RoomTrack['kind'], isEnabled, attach() {}, detach() {} },
  }))
  room!.show([
    { id: '1', identity: 'somebody', tracks: [] },
    ...(tracks ? [{ id: '2', identity: 'practitioner', tracks: sent }] : []),
  ])
}

async function open(booked: Appointment, address: unknown = 5) {
  service(AppointmentsService).appointmentContext = { appointments: [booked] }
  screen = new GroupSessionCtrl({ name: '', params: { appointmentId: address }, data: {} })
  screen.entered()
  await vi.advanceTimersByTimeAsync(0)
}

beforeEach(async () => {
  newPhone()
  await startApp()
  await switchNetwork(true)
  await signIn()
  vi.useFakeTimers({ now: NOW })
  room = undefined
  hasLeft.mockClear()
  token = Promise.resolve({ data: {} })
  Object.assign(service(VideoRoomsService), {
    initSession: () => token,
    connectToRoom: (_type: string, _pass: unknown, listen: () => void) =>
      new VideoRoom(async (host) => {
        room = host
        return hasLeft
      }, listen),
  })
  Object.assign(service(CoachChatService), {
    getGroupSessionChatGroup: async () => ({}),
    createWebsocket: () => () => {},
    disconnectFromChat: vi.fn(async () => {}),
  })
  service(GeneralService).showToast = vi.fn()
  service(OverlayService).showAlert = vi.fn(async () => {})
  service(NavigationService).goBackOr = vi.fn(() => screen.end())
  broadcast('event:userContextInitialized', { creatingAccount: false })
})
afterEach(() => {
  screen.end()
  phone.onPhone = false
  vi.useRealTimers()
})

test('the screen tells whether the coach is there, is heard and is seen', async () => {
  await open(appointment())
  const told = () => [screen.status, screen.audioStopped, screen.videoStopped, !!screen.picture]
  const isWaiting = ['WAITING_ON_COACH', false, false, false]
  expect(told()).toEqual(isWaiting)
  show({ audio: true, video: true })
  expect(told()).toEqual(['', false, false, true])
  show({ audio: false, video: false })
  expect(told()).toEqual(['', true, true, false])
  show()
  expect(told()).toEqual(isWaiting)

  // Some services tell it for each part of the line.
  for (let part = 0; part < 2; part++) room!.tell({ type: 'reconnecting' })
  await vi.advanceTimersByTimeAsync(900)
  expect(told()).toEqual(isWaiting)
  await vi.advanceTimersByTimeAsync(200)
  expect(screen.status).toBe('VIDEO_CHAT_LINE_LOST')
  for (let part = 0; part < 2; part++) room!.tell({ type: 'reconnecting' })
  room!.tell({ type: 'reconnected' })
  await vi.advanceTimersByTimeAsync(2000)
  expect(told()).toEqual(isWaiting)

  room!.tell({ type: 'disconnected' })
  expect(screen.status).toBe('GROUP_SESSION_ENDED')
})

test('when the coach has gone after the end, nobody is left waiting', async () => {
  await open(appointment())
  await vi.advanceTimersByTimeAsync(29 * MINUTE)
  expect(screen.status).toBe('WAITING_ON_COACH')
  await vi.advanceTimersByTimeAsync(2 * MINUTE)
  expect([screen.status, screen.hasEnded]).toEqual(['GROUP_SESSION_ENDED', false])
  screen.end()

  vi.setSystemTime(NOW)
  await open(appointment({ room: { roomType: 'TOKBOX', groupId: 9 } }))
  show({ audio: true })
  await vi.advanceTimersByTimeAsync(0)
  vi.setSystemTime(NOW + 31 * MINUTE)
  show()
  await vi.advanceTimersByTimeAsync(0)
  expect([screen.hasEnded, hasLeft.mock.calls.length]).toEqual([true, 2])
  await vi.advanceTimersByTimeAsync(1000)
  expect(service(GeneralService).showToast).toHaveBeenCalledExactlyOnceWith('GROUP_SESSION_ENDED')
})

test('when the coach ends the session, what the member is writing can still be sent', async () => {
  const send = vi.fn().mockRejectedValueOnce(new Error('No reply')).mockResolvedValue({})
  service(CoachChatService).sendRESTMessage = send
  await open(appointment())
  screen.chat.message = 'Thank'
  const { popup } = service(OverlayService)
  let answer!: (isSure: boolean) => void
  popup.confirm = vi.fn(() => new Promise<boolean>((resolve) => (answer = resolve)))
  void screen.close()
  room!.tell({ type: 'disconnected', error: { code: 53118, message: '' } })
  answer(true)
  await vi.advanceTimersByTimeAsync(0)
  expect(popup.confirm).toHaveBeenLastCalledWith(
    expect.objectContaining({ template: 'GROUP_SESSION_UNSENT' }),
  )
  answer(false)
  expect(screen.status).toBe('GROUP_SESSION_ENDED_WRITING')
  const submit = async () => {
    void screen.chat.sendMessage('Thank you')
    screen.chat.message = ''
    await vi.advanceTimersByTimeAsync(0)
  }
  // Deleted, to begin anew.
  screen.chat.message = ''
  await vi.advanceTimersByTimeAsync(0)
  await submit()
  expect([screen.hasEnded, screen.chat.message]).toEqual([false, 'Thank you'])
  await submit()
  expect(screen.hasEnded).toBe(true)
})

test('a message that arrives while the screen slides away leads no further back', async () => {
  let arrive!: () => void
  service(CoachChatService).sendRESTMessage = () => new Promise<void>((resolve) => (arrive = resolve))
  service(OverlayService).popup.confirm = vi.fn(async () => true)
  const goBack = (service(NavigationService).goBackOr = vi.fn())
  await open(appointment())
  void screen.chat.sendMessage('Thank you')
  room!.tell({ type: 'disconnected', error: { code: 53118, message: '' } })
  await screen.close()
  arrive()
  await vi.advanceTimersByTimeAsync(0)
  expect(goBack).toHaveBeenCalledOnce()
})

test.each([
  ['while the session goes on', undefined, ['Thank you', 'Thank you']],
  [
    'for another tab',
    { type: 'disconnected', error: { code: 53205, message: '' } },
    ['Thank you', 'Thank you'],
  ],
  ['without sending it, after the end', { type: 'disconnected' }, ['Thank you']],
] as const)('a message that waits for the next one, when the member leaves %s', async (_, notice, sent) => {
  const send = vi.fn().mockRejectedValueOnce(new Error('No reply')).mockResolvedValue({})
  service(CoachChatService).sendRESTMessage = send
  service(OverlayService).popup.confirm = vi.fn(async () => true)
  await open(appointment())
  void screen.chat.sendMessage('Thank you')
  screen.chat.message = 'It'
  await vi.advanceTimersByTimeAsync(0)
  if (notice) room!.tell(notice)
  await screen.close()
  await vi.advanceTimersByTimeAsync(0)

  await open(appointment())
  expect(send.mock.calls.map(([, text]) => text)).toEqual(sent)
  expect(screen.chat.message).toBe(sent.length > 1 ? 'It' : '')
})

test.each([
  ['is joined again after a tunnel', 53000, 2],
  ['is left to the other device that has joined it', 53205, 1],
])('a session %s', async (_, code, joined) => {
  const connect = vi.spyOn(service(VideoRoomsService), 'connectToRoom')
  await open(appointment())
  room!.tell({ type: 'disconnected', error: { code, message: '' } })
  broadcast('event:online')
  await vi.advanceTimersByTimeAsync(0)
  expect(connect).toHaveBeenCalledTimes(joined)
  expect(screen.status).toBe(joined === 1 ? 'VIDEO_CHAT_ELSEWHERE' : 'WAITING_ON_COACH')
  screen.end()
  expect(service(CoachChatService).disconnectFromChat).toHaveBeenCalledTimes(joined - 1)
})

test('a token that comes after the member has gone joins nothing, and one that fails can be asked for again', async () => {
  let answer!: (reply: unknown) => void
  token = new Promise((resolve) => (answer = resolve))
  await open(appointment())
  screen.end()
  answer({ data: {} })
  await vi.advanceTimersByTimeAsync(0)
  expect(room).toBeUndefined()
  expect(service(CoachChatService).disconnectFromChat).toHaveBeenCalledWith(5)

  token = Promise.reject(new Error('No reply'))
  await open(appointment())
  expect(screen.status).toBe('GROUP_SESSION_CONNECTION_FAILED')
  token = Promise.resolve({ data: {} })
  await screen.connect()
  expect(screen.status).toBe('WAITING_ON_COACH')
})

test.each([
  ['another app of 60 seconds', 60_000, true, 0],
  ['another app of 61 seconds', 61_000, true, 1],
  ['another tab of a browser', 61_000, false, 0],
])('a look at %s', async (_, away, onPhone, alerts) => {
  phone.onPhone = onPhone
  await open(appointment())
  broadcast('event:appPaused')
  vi.setSystemTime(NOW + away)
  broadcast('event:appResumed')
  await vi.advanceTimersByTimeAsync(0)
  expect(service(OverlayService).showAlert).toHaveBeenCalledTimes(alerts)
  expect(screen.hasEnded).toBe(alerts > 0)
})

test('when the session ends while the phone is away, what the member was writing can still be sent', async () => {
  phone.onPhone = true
  await open(appointment())
  screen.chat.message = 'Thank you'
  await vi.advanceTimersByTimeAsync(0)
  broadcast('event:appPaused')
  vi.setSystemTime(NOW + 31 * MINUTE)
  broadcast('event:appResumed')
  await vi.advanceTimersByTimeAsync(0)
  expect([screen.status, hasLeft.mock.calls.length]).toEqual(['GROUP_SESSION_ENDED_WRITING', 1])

  // The phone has ended the app meanwhile.
  screen.end()
  await open(appointment())
  expect([screen.status, screen.chat.message]).toEqual(['GROUP_SESSION_ENDED_WRITING', 'Thank you'])
  expect(service(OverlayService).showAlert).not.toHaveBeenCalled()
})

test.each([
  ['too early', appointment({ startTime: NOW + 11 * MINUTE }), 5],
  ['over', appointment({ startTime: NOW - 31 * MINUTE }), 5],
  ['without a room', appointment({ room: undefined }), 5],
  ['of no number', appointment(), 'none'],
])('a session %s cannot be joined', async (_, booked, address) => {
  await open(booked, address)
  expect(service(GeneralService).showToast).toHaveBeenCalledOnce()
  expect([screen.hasEnded, room]).toEqual([true, undefined])
})

/*
 * Runs the video screen against a simulated Twilio room and simulated local tracks, so that each
 * test decides when a device fails, the line drops or somebody joins. Events emitted on the room
 * or its tracks drive the screen. The results are read from its status, the alerts, the noted
 * events and the calls to stop and disconnect. Room, tracks and notes are made anew before each
 * test. Clocks are faked only in the tests that need them, and only for the timers they name.
 */
import { EventEmitter } from 'node:events'
import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { SessionLoggerService, type RoomEvent } from '../../clientservices/sessions/sessionLoggerService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { camera } from '../../platform/camera.ts'
import type { DeviceAccess } from '../../platform/deviceAccess.ts'
import { keepAwake } from '../../platform/keepAwake.ts'
import { microphone } from '../../platform/microphone.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { t, type TextKey } from '../../texts.ts'
import { VideoChatCtrl } from './videoChatCtrl.ts'

/**
 * vi.mock is moved above the imports, so what its factory returns has to be hoisted as well.
 */
const vendor = vi.hoisted(() => ({
  connect: vi.fn(),
  createLocalVideoTrack: vi.fn(),
  createLocalAudioTrack: vi.fn(),
}))
vi.mock('twilio-video', () => vendor)
/**
 * One object that tests can change, so a single test can act as if it ran in the app on a phone.
 */
const phone = vi.hoisted(() => ({ onPhone: false }))
vi.mock('../../platform/phone.ts', () => phone)
vi.stubGlobal('Audio', class {})

class Room extends EventEmitter {
  readonly participants = new Map<string, object>()
  readonly localParticipant = new EventEmitter()
  /**
   * Leaving emits `disconnected` without an error, which sets it apart from a room that ends with
   * a reason.
   */
  readonly disconnect = vi.fn(() => this.emit('disconnected', this))

  /** Somebody whose tracks arrive after they do. */
  join(sid: string) {
    const track = { sid: `${sid} picture`, kind: 'video', isEnabled: true, attach() {}, detach() {} }
    const participant = { sid, identity: 'practitioner', tracks: new Map() }
    this.participants.set(sid, participant)
    this.emit('participantConnected', participant)
    participant.tracks.set(track.sid, { track })
    this.emit('trackSubscribed', track, {}, participant)
    return participant
  }
}

const localTrack = (id: string) =>
  Object.assign(new EventEmitter(), {
    id,
    isEnabled: true,
    isMuted: false,
    isStopped: false,
    /** What goes out is a copy, which Safari switches on with every restart. */
    isSent: true,
    restart: vi.fn(async function (this: { isStopped: boolean; isSent: boolean }) {
      // A restart sends again even if the track is switched off, so isSent and isEnabled can
      // disagree afterwards.
      this.isStopped = false
      this.isSent = true
    }),
    // Only a change of isEnabled reaches what is sent. After a restart of a disabled track,
    // another disable() has no effect: it takes enable() and then disable() to silence it.
    enable(isEnabled = true) {
      if (this.isEnabled !== isEnabled) this.isSent = isEnabled
      this.isEnabled = isEnabled
      return this
    },
    disable() {
      return this.enable(false)
    },
    stop: vi.fn(),
  })

/** As when a headset is unplugged. */
function lose(track: ReturnType<typeof localTrack>) {
  // Set before the event, so a listener that reads the track finds it stopped.
  track.isStopped = true
  track.emit('stopped')
}

let room: Room
/**
 * The camera is at 0 and the microphone at 1, the order in which connect is expected to get them.
 */
let tracks: ReturnType<typeof localTrack>[]
let noted: (RoomEvent & { isSent: boolean })[]
let screen: VideoChatCtrl
/**
 * Resolves the latest alert, as when the member has read it and closed it.
 */
let closeAlert: () => void
/**
 * Turns false when the hold on the lit screen is released.
 */
let isLit: boolean

/**
 * The arrow marks events that were stored with isSent set.
 */
const actions = () => noted.map(({ action, isSent }) => (isSent ? `${action} →` : action))
const alert = (key: TextKey) => expect(service(OverlayService).showAlert).toHaveBeenLastCalledWith(t(key))
/**
 * Asks only that each track was stopped at least once. Tests that care about a later stop clear
 * the mocks first.
 */
const areDevicesOff = () => tracks.every(({ stop }) => stop.mock.calls.length > 0)
const isHungUp = () => areDevicesOff() && room.disconnect.mock.calls.length > 0

beforeEach(async () => {
  newPhone()
  await startApp()
  await switchNetwork(true)
  await signIn()
  noted = []
  room = new Room()
  tracks = [localTrack('camera'), localTrack('microphone')]
  // The mocks read room and tracks when they are called, so a test may change them up to that
  // moment.
  vendor.connect.mockReset().mockImplementation(async () => room)
  vendor.createLocalVideoTrack.mockReset().mockImplementation(async () => tracks[0])
  vendor.createLocalAudioTrack.mockReset().mockImplementation(async () => tracks[1])
  Object.assign(microphone, { requestAccess: async () => 'granted' })
  Object.assign(camera, { requestAccess: async () => 'granted' })
  isLit = true
  Object.assign(keepAwake, { hold: () => () => (isLit = false) })
  service(Environment).hasLoopbackRooms = undefined
  service(SessionLoggerService).storeRoomEvent = (event, isSent) => void noted.push({ ...event, isSent })
  service(OverlayService).showAlert = vi.fn(() => new Promise<void>((resolve) => (closeAlert = resolve)))
  // Going back ends the screen here, so hasEnded shows that the member was taken back.
  service(NavigationService).goBackOr = vi.fn(() => screen.end())
})
// Also ends screens that a test left open, so that their listeners and timers do not reach the
// next test.
afterEach(() => {
  screen.end()
  phone.onPhone = false
  vi.useRealTimers()
})

function open() {
  screen = new VideoChatCtrl({ name: 'videochat', params: { token: 'pass', roomId: 'session-5' }, data: {} })
}

async function join() {
  open()
  // Opening starts the joining by itself; the room is there only after both devices and the
  // connection.
  await vi.waitFor(() => expect(screen.activeRoom).toBeDefined())
}

it('notes a session from its first step to its last, and leaves no device on', async () => {
  await join()
  expect(vendor.connect).toHaveBeenCalledWith('pass', expect.objectContaining({ name: 'session-5', tracks }))
  expect(screen.status).toBe('WAITING_PARTICIPANT')
  room.join('Ines')
  // An undefined status means that there is nothing to tell the member, as the other one's picture
  // is shown.
  expect([screen.status, screen.picture?.id]).toEqual([undefined, 'Ines picture'])
  // Somebody calls the member.
  for (const isMuted of [true, false]) {
    // A call changes isMuted and leaves isEnabled alone, whereas the member's own switch below
    // disables the track.
    tracks[1]!.isMuted = isMuted
    tracks[1]!.emit(isMuted ? 'muted' : 'unmuted')
    expect(screen.own.isAudible).toBe(!isMuted)
  }
  screen.own.toggleAudio(false)
  expect([screen.own.isAudible, tracks[1]!.isEnabled]).toEqual([false, false])

  screen.leaveSession()
  // The last note comes some time after leaveSession returns, so it has to be awaited.
  await vi.waitFor(() => expect(actions().at(-1)).toBe('PERFORM_SESSION_LEAVE →'))
  expect([areDevicesOff(), room.disconnect.mock.calls.length]).toEqual([true, 1])
  // The order is part of the check. PERFORM_SESSION_LEAVE appears twice: first only noted, and at
  // the very end sent, after the room has been disconnected.
  expect(actions()).toEqual([
    ...['TWILIO_CREATING_LOCAL_VIDEO_TRACK', 'TWILIO_USER_RECIEVED_VIDEO_TRACK'],
    ...['TWILIO_USER_PUBLISHED_VIDEO_TRACK', 'TWILIO_CREATING_LOCAL_AUDIO_TRACK'],
    ...['TWILIO_USER_RECIEVED_AUDIO_TRACK', 'TWILIO_USER_PUBLISHED_AUDIO_TRACK'],
    ...[
      'TWILIO_JOINING_ROOM',
      'TWILIO_ROOM_JOINED',
      'PARTICIPANT_TRACK_SUBSCRIBED_AFTER_PARTICIPANT_CONNECT',
    ],
    ...['TWILIO_TOGGLE_AUDIO', 'LEAVE_SESSION', 'TWILIO_REMOVING_TRACKS', 'DESTROY_SESSION'],
    ...['PERFORM_SESSION_LEAVE', 'ROOM_DISCONNECT →', 'PERFORM_SESSION_LEAVE →'],
  ])
})

it.each<[typeof microphone | typeof camera, DeviceAccess, TextKey]>([
  [microphone, 'blocked', 'VIDEO_CHAT_MIC_ERROR'],
  [microphone, 'missing', 'VIDEO_CHAT_MIC_MISSING'],
  [camera, 'denied', 'VIDEO_CHAT_CAMERA_ERROR'],
])('says what to do when a device is refused, and goes back', async (device, access, text) => {
  // The microphone is asked for first, and its refusal must keep the camera from being asked for
  // at all. In the camera's own row the next line replaces this spy, so it is not looked at there.
  const askForCamera = vi.spyOn(camera, 'requestAccess')
  Object.assign(device, { requestAccess: async () => access })
  open()
  await vi.waitFor(() => alert(text))
  if (device === microphone) expect(askForCamera).not.toHaveBeenCalled()
  // The screen goes back only once the alert is closed. The notes then hold no track and no room,
  // since neither was reached.
  closeAlert()
  await vi.waitFor(() => expect(screen.hasEnded).toBe(true))
  expect(actions()).toEqual(['PERMISSIONS_ERROR →', 'DESTROY_SESSION', 'PERFORM_SESSION_LEAVE →'])
})

it('tells that it could not connect, and joins when the member tries again', async () => {
  // The first attempt fails at the microphone, after the camera was opened, so the camera has to
  // be stopped again. It never reaches connect, which leaves the rejection below for the second
  // attempt.
  vendor.createLocalAudioTrack.mockRejectedValueOnce(new Error('in use'))
  vendor.connect.mockRejectedValueOnce(Object.assign(new Error('no'), { code: 53000 }))
  open()
  await vi.waitFor(() => expect(screen.status).toBe('VIDEO_CHAT_MIC_MISSING'))
  expect(tracks[0]!.stop).toHaveBeenCalled()
  void screen.activate()
  await vi.waitFor(() => expect(screen.status).toBe('VIDEO_CHAT_JOIN_ERROR'))
  expect(areDevicesOff()).toBe(true)
  // The failure is the last note but one, as one more follows it.
  expect(noted.at(-2)).toMatchObject({ action: 'TWILIO_JOINING_ROOM_ERROR', code: 53000, level: 'SEVERE' })
  await screen.activate()
  await vi.waitFor(() => expect(screen.status).toBe('WAITING_PARTICIPANT'))
})

// The message is what the note must say, and undefined means that no signalling error is noted.
// Code 53405 keeps the error's own words, while the four above it get a fixed text.
it.each([
  [20104, 'Signaling reconnection failed due to expired AccessToken!', 'TWILIO_SIGNALLING_ERROR'],
  [53000, 'Signaling reconnection attempts exhausted!', 'TWILIO_SIGNALLING_ERROR'],
  [53204, 'Signaling reconnection took too long!', 'TWILIO_SIGNALLING_ERROR'],
  [53002, 'Signaling connection timed out!', 'TWILIO_SIGNALLING_ERROR'],
  [53405, 'its own words', 'TWILIO_SIGNALLING_ERROR'],
  [53205, undefined, 'VIDEO_CHAT_ELSEWHERE'],
  [53118, undefined, 'VIDEO_CHAT_ENDED'],
] as const)(
  'ends with a reason, and the devices are off before it is read: %i',
  async (code, message, text) => {
    await join()
    room.join('Ines')
    room.emit('disconnected', room, Object.assign(new Error('its own words'), { code }))
    alert(text)
    // Checked while the alert is still open, since the member may leave it unread for long.
    expect(areDevicesOff()).toBe(true)
    const failure = noted.find(({ action }) => action === 'TWILIO_SIGNALLING_ERROR')
    // Without a message there is no note, so the expected code becomes undefined too.
    expect([failure?.message, failure?.code]).toEqual([message, message && code])
    closeAlert()
    await vi.waitFor(() => expect(screen.hasEnded).toBe(true))
  },
)

it('says that the session is over when the room lets the member go without a reason', async () => {
  await join()
  // No error is passed, so the end shows as a status and not as an alert.
  room.emit('disconnected', room)
  expect([screen.status, areDevicesOff()]).toEqual(['GROUP_SESSION_ENDED', true])
  expect(service(OverlayService).showAlert).not.toHaveBeenCalled()
})

it('keeps the picture while the line is being restored, and says so only when that takes a while', async () => {
  await join()
  room.join('Ines')
  // Faked after joining, so that joining itself runs in real time.
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  const lose = (code: number) => room.emit('reconnecting', Object.assign(new Error(), { code }))
  lose(53001)
  // Nothing is said after 900 milliseconds, but the status is there after 1100. A short gap
  // therefore goes unnoticed, and the picture stays in both cases.
  vi.advanceTimersByTime(900)
  expect(screen.status).toBeUndefined()
  vi.advanceTimersByTime(200)
  expect([screen.status, screen.picture?.id]).toEqual(['VIDEO_CHAT_LINE_LOST', 'Ines picture'])
  room.emit('reconnected')
  expect(screen.status).toBeUndefined()
  // Three losses give only two notes: the list below has 53405 and 53002, and none for 53000.
  for (const code of [53405, 53002, 53000]) lose(code)
  room.localParticipant.emit('reconnecting')
  room.localParticipant.emit('reconnected')
  // The name of the warning becomes part of the action, and its details go into the message as
  // JSON.
  room.emit('trackWarning', 'recording-media-lost', { trackSid: 'MT1' })
  expect(noted.slice(-6).map(({ action, code, message }) => [action, code, message])).toEqual([
    ['TWILIO_SIGNALLING', null, 'Twilio: Reconnected your signaling and media connections'],
    ['TWILIO_SIGNALLING_ERROR', 53405, 'Reconnecting your media connection!'],
    ['TWILIO_SIGNALLING_ERROR', 53002, 'Signaling connection timed out!'],
    ['TWILIO_USER_RECONNECTING_STARTED', null, 'Twilio: User Reconnecting Started'],
    ['TWILIO_USER_RECONNECTED', null, 'Twilio: User Reconnected'],
    ['TWILIO_SIGNALLING_WARNING_recording-media-lost', null, 'Twilio: {"trackSid":"MT1"}'],
  ])
})

it('ends when the network is gone for a while and nobody else is there', async () => {
  await join()
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  // Plays one spell without a network: it goes, the given seconds pass, and it comes back.
  const beOffline = async (seconds: number) => {
    await switchNetwork(false)
    broadcast('event:gone-offline')
    vi.advanceTimersByTime(seconds * 1000)
    await switchNetwork(true)
  }
  const participant = room.join('Ines')
  // Eleven seconds are enough to end a session in which the member is alone, but not while Ines is
  // there.
  await beOffline(11)
  // Removed before the event, so that a handler that looks at the participants finds nobody.
  room.participants.delete(participant.sid)
  room.emit('participantDisconnected')
  // Between two networks, and once more soon after.
  await beOffline(6)
  await beOffline(6)
  expect(service(OverlayService).showAlert).not.toHaveBeenCalled()
  await beOffline(11)
  alert('TWILIO_SIGNALLING_ERROR')
  expect(isHungUp()).toBe(true)
})

it('opens a device again that has gone, says so when it cannot be had, and leaves none on', async () => {
  await join()
  room.join('Ines')
  vi.useFakeTimers({ toFake: ['setTimeout', 'clearTimeout', 'Date'] })
  // Inside this test these names mean the tracks and hide the imported devices.
  const [camera, microphone] = tracks as [(typeof tracks)[0], (typeof tracks)[0]]
  lose(microphone)
  expect(screen.own.isAudible).toBe(false)
  // The lost microphone is restarted within a second, and the member is told nothing.
  await vi.advanceTimersByTimeAsync(1000)
  expect([screen.own.isAudible, screen.status]).toEqual([true, undefined])

  // Only one restart fails. The status then stays until the member switches the sound on, which
  // tries again.
  microphone.restart.mockRejectedValueOnce(new Error('in use'))
  lose(microphone)
  await vi.advanceTimersByTimeAsync(1000)
  expect([screen.own.isAudible, screen.status]).toEqual([false, 'VIDEO_CHAT_MIC_LOST'])
  screen.own.toggleAudio(true)
  await vi.advanceTimersByTimeAsync(0)
  expect([screen.own.isAudible, screen.status]).toEqual([true, undefined])

  // The microphone is lost while switched off. It must be restarted, yet stay silent, although the
  // restart by itself sends sound again.
  screen.own.toggleAudio(false)
  lose(microphone)
  await vi.advanceTimersByTimeAsync(1000)
  expect([microphone.isStopped, screen.own.isAudible, microphone.isSent]).toEqual([false, false, false])

  camera.restart.mockRejectedValueOnce(new Error('in use'))
  lose(camera)
  await vi.advanceTimersByTimeAsync(1000)
  expect(screen.status).toBe('VIDEO_CHAT_CAMERA_LOST')
  let open = () => {}
  // Holds the restart open, so that the member can leave while the camera is being opened.
  camera.restart.mockImplementationOnce(() => new Promise((resolve) => (open = resolve)))
  broadcast('event:appResumed')
  screen.leaveSession()
  // Forgets the stops made on leaving. The last check then counts only those made after the camera
  // opened and the microphone started again.
  for (const { stop } of tracks) stop.mockClear()
  open()
  // The video client has done the same by itself.
  microphone.emit('started')
  await vi.advanceTimersByTimeAsync(0)
  expect(areDevicesOff()).toBe(true)
})

it('says that the line of the other one is cut', async () => {
  await join()
  // The state is set before each event, as the screen may read it from the participant.
  const participant = Object.assign(room.join('Ines'), { state: 'reconnecting' })
  room.emit('participantReconnecting', participant)
  expect(screen.status).toBe('VIDEO_CHAT_AWAY')
  participant.state = 'connected'
  room.emit('participantReconnected', participant)
  expect(screen.status).toBeUndefined()
})

it.each([
  ['hangs up when nobody has come in time', false],
  ['lets those who have met run over', true],
])('%s', async (_, haveMet) => {
  // Planned for 30 minutes from now, so the 44 and 46 minutes below lie 14 and 16 minutes after
  // its end.
  const appointment = { appointmentType: 'COACHING', startTime: Date.now(), duration: 30 } as Appointment
  service(AppointmentsService).currentAppointment = appointment
  // Faked before joining, so that an interval started on the way in follows this clock.
  vi.useFakeTimers({ toFake: ['setInterval', 'clearInterval', 'Date'] })
  await join()
  if (haveMet) {
    // Ines comes and goes at once. That they have met is what counts, not that somebody is still
    // there.
    room.participants.delete(room.join('Ines').sid)
    room.emit('participantDisconnected')
  }
  vi.advanceTimersByTime(44 * 60_000)
  expect(isHungUp()).toBe(false)
  vi.advanceTimersByTime(2 * 60_000)
  // Hanging up also lets the screen go dark; those who have met keep both the room and the light.
  expect([isHungUp(), isLit]).toEqual([!haveMet, haveMet])
  if (!haveMet) alert('GROUP_SESSION_ENDED')
})

it('goes on behind another tab of a browser', async () => {
  await join()
  vi.useFakeTimers({ toFake: ['Date'] })
  broadcast('event:appPaused')
  // The same 61 seconds end the session on a phone in the next test, but not in a browser.
  vi.advanceTimersByTime(61_000)
  broadcast('event:appResumed')
  expect(isHungUp()).toBe(false)
})

// The limit lies between the two: a full 60 seconds are still allowed, and 61 are too many.
it.each([
  [60, false],
  [61, true],
])('after %i seconds in another app', async (seconds, isOver) => {
  phone.onPhone = true
  await join()
  // Only the date is faked, so the absence has to be measured by the clock and not by a timer,
  // which would not fire here.
  vi.useFakeTimers({ toFake: ['Date'] })
  broadcast('event:appPaused')
  vi.advanceTimersByTime(seconds * 1000)
  broadcast('event:appResumed')
  expect(actions().includes('TWILIO_SIGNALLING_WARNING →')).toBe(isOver)
  // The return is noted in both cases, whether or not the session goes on.
  expect(actions()).toContain('PAUSE_DEREGISTRATION_RESUME')
  expect(service(OverlayService).showAlert).toHaveBeenCalledTimes(isOver ? 1 : 0)
  // Not only when the member has read it.
  expect(isHungUp()).toBe(isOver)
})

it('leaves a room that is joined only after the member has gone', async () => {
  let letIn: (joined: Room) => void = () => {}
  // Keeps the connection pending until letIn is called, so that the member can leave first.
  vendor.connect.mockImplementation(() => new Promise((resolve) => (letIn = resolve)))
  open()
  await vi.waitFor(() => expect(vendor.connect).toHaveBeenCalled())
  screen.leaveSession()
  // The devices go off at once and do not wait for the room.
  expect(areDevicesOff()).toBe(true)
  // The room arrives when nobody wants it any more. Unless it is disconnected, the member would
  // remain in the session unseen.
  letIn(room)
  await vi.waitFor(() => expect(room.disconnect).toHaveBeenCalled())
})

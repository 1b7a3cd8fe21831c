/*
 * Turns the steps and failures of one video room into entries for SessionLoggerService. Whatever
 * is noted ends in `store`, which adds the room's id and the time. Unless `sends` is set, an entry
 * only joins the log and goes along when a later one asks for sending. Errors of the connection
 * first pass through one of two tables, which choose the text and leave out codes they don't have.
 */
import { service } from '../../foundation/reactive.ts'
import { Environment } from '../core/environmentService.ts'
import { SessionLoggerService, type RoomEvent } from './sessionLoggerService.ts'

/** What is noted of each step. The server knows them by these names. */
const STEPS = {
  TWILIO_CREATING_LOCAL_VIDEO_TRACK: 'Twilio: Creating local video track',
  TWILIO_USER_RECIEVED_VIDEO_TRACK: 'Twilio: User recieved video track',
  TWILIO_USER_PUBLISHED_VIDEO_TRACK: 'Twilio: User Published Video Track',
  TWILIO_CREATING_LOCAL_AUDIO_TRACK: 'Twilio: Creating local audio track',
  TWILIO_USER_RECIEVED_AUDIO_TRACK: 'Twilio: User Recieved Audio Track',
  TWILIO_USER_PUBLISHED_AUDIO_TRACK: 'Twilio: User Published Audio Track',
  TWILIO_JOINING_ROOM: 'Twilio: User Joining Room.',
  TWILIO_ROOM_JOINED: 'Twilio: Room Joined',
  PARTICIPANT_TRACK_SUBSCRIBED_AFTER_ROOM_JOIN: 'Participant track subscribed',
  PARTICIPANT_TRACK_SUBSCRIBED_AFTER_PARTICIPANT_CONNECT: 'Participant track subscribed',
  TWILIO_USER_RECONNECTING_STARTED: 'Twilio: User Reconnecting Started',
  TWILIO_USER_RECONNECTED: 'Twilio: User Reconnected',
  TWILIO_SIGNALLING: 'Twilio: Reconnected your signaling and media connections',
  TWILIO_TOGGLE_AUDIO: 'Twilio: Toggle Audio.',
  PAUSE_DEREGISTRATION: 'The app was paused.',
  PAUSE_DEREGISTRATION_RESUME: 'The app was resumed after a pause.',
  LEAVE_SESSION: 'User leave the session.',
  DESTROY_SESSION: 'The component is destroyed.',
  TWILIO_REMOVING_TRACKS: 'Twilio: removing tracks.',
  PERFORM_SESSION_LEAVE: 'User Performing Session Leave.',
  ROOM_DISCONNECT: 'User is disconnected from the room.',
}

export type RoomStep = keyof typeof STEPS

/** Why a line is being restored, and why it was given up. What is not here is not noted. */
const RECONNECTING: Record<number, string> = {
  53001: 'Reconnecting your signaling connection!',
  53405: 'Reconnecting your media connection!',
  53002: 'Signaling connection timed out!',
}
/**
 * The same code may stand in both tables: 53002 is noted when restoring begins as well as when the
 * room is lost.
 */
const DISCONNECTED: Record<number, string | undefined> = {
  20104: 'Signaling reconnection failed due to expired AccessToken!',
  53000: 'Signaling reconnection attempts exhausted!',
  53204: 'Signaling reconnection took too long!',
  53002: 'Signaling connection timed out!',
}
/**
 * Not in the table above, because here the error's own message is kept.
 */
const MEDIA_LOST = 53405

interface Failure {
  code?: number
  message: string
}

/** Tells the server how one video session goes. */
export class RoomLog {
  private readonly log = service(SessionLoggerService)
  private readonly environment = service(Environment)
  private readonly roomId: string

  constructor(roomId: string) {
    this.roomId = roomId
  }

  /** `isOnline`: also when the phone itself does not think so. */
  step(action: RoomStep, { sends = false, isOnline = this.environment.isOnline() } = {}) {
    // `isOnline` decides before `sends` does: while offline the entry is kept on the phone, even
    // if sending was asked for.
    this.store({ action, message: STEPS[action], code: null, level: 'INFO' }, sends, isOnline)
  }

  note(action: string, message: string, { sends = false } = {}) {
    this.store({ action, message, code: null, level: 'INFO' }, sends)
  }

  failure(action: string, { code, message }: Failure, { sends = false } = {}) {
    // `null` survives in the JSON that is sent, where an undefined `code` would vanish.
    this.store({ action, message, code: code ?? null, level: 'SEVERE' }, sends)
  }

  /**
   * A missing error or code is looked up as 0, which the table does not have, so nothing is noted.
   */
  reconnecting(error?: Failure) {
    const message = RECONNECTING[error?.code ?? 0]
    // `message` comes after the spread, so the table's text replaces that of the error, while its
    // code stays.
    if (message) this.failure('TWILIO_SIGNALLING_ERROR', { ...error, message })
  }

  disconnected(error: Failure) {
    // For example, 53405 passes on the error's own message, 53000 becomes "Signaling reconnection
    // attempts exhausted!", and 53001, which only the other table has, is dropped.
    const message = error.code === MEDIA_LOST ? error.message : DISCONNECTED[error.code ?? 0]
    if (message) this.failure('TWILIO_SIGNALLING_ERROR', { code: error.code, message })
  }

  private store(
    event: Omit<RoomEvent, 'roomId' | 'createdAt'>,
    sends: boolean,
    isOnline = this.environment.isOnline(),
  ) {
    // The time is taken now and not when the log is sent, so entries that wait keep their moment.
    this.log.storeRoomEvent({ roomId: this.roomId, ...event, createdAt: Date.now() }, sends, isOnline)
  }
}

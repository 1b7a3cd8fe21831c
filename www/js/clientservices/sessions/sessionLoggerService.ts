import { Service } from '../../foundation/reactive.ts'

/** A step or a failure in a video room. */
export interface RoomEvent {
  roomId: string
  action: string
  message: string
  code: number | null
  level: 'INFO' | 'SEVERE'
  createdAt: number
}

/** What happened in the video rooms, for the server. */
export class SessionLoggerService extends Service {
  /** Adds to the log; sends it all if asked to, or keeps it on the phone while offline. */
  storeRoomEvent(event: RoomEvent, isSent: boolean, isOnline: boolean): void
  storeRoomEvent() {}

  /** Sends what was noted so far. */
  logRoomEvents() {}

  preserveEventLogs() {}

  logEventsFromStorage() {}
}

import { markRaw } from 'vue'
import { Service, service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AuthHttp } from '../core/authHttp.ts'

/** A step or a failure in a video room. */
export interface RoomEvent {
  roomId: string
  action: string
  message: string
  code: number | null
  level: 'INFO' | 'SEVERE'
  createdAt: number
}

const KEY = 'roomEvents'

/** What happened in the video rooms, for the server. An entry is gone only when the server has it. */
export class SessionLoggerService extends Service {
  private readonly authHttp = service(AuthHttp)
  /** Begins with what an earlier run could not send. */
  private readonly roomEvents = markRaw(storedEvents())

  /** Adds to the log; sends it all if asked to, or keeps it on the phone while offline. */
  storeRoomEvent(event: RoomEvent, sendRequest: boolean, isOnline: boolean) {
    this.roomEvents.push(event)
    if (!isOnline) this.preserveEventLogs()
    else if (sendRequest) this.logRoomEvents()
  }

  /** Sends what was noted so far. What does not arrive goes with the next time. */
  logRoomEvents() {
    const sent = [...this.roomEvents]
    const stored = plainStore.get(KEY)
    const forget = () => {
      const waiting = this.roomEvents.filter((event) => !sent.includes(event))
      this.roomEvents.splice(0, Infinity, ...waiting)
      // The network went away meanwhile, and there was more to note.
      if (waiting.length && plainStore.get(KEY) !== stored) this.preserveEventLogs()
      else plainStore.remove(KEY)
    }
    this.authHttp.post('/video/room-logs', sent).then(forget, () => {})
  }

  preserveEventLogs() {
    plainStore.set(KEY, JSON.stringify(this.roomEvents))
  }

  logEventsFromStorage() {
    if (plainStore.get(KEY) !== undefined) this.logRoomEvents()
  }
}

function storedEvents(): RoomEvent[] {
  try {
    const events: unknown = JSON.parse(plainStore.get(KEY) ?? '[]')
    return Array.isArray(events) ? events : []
  } catch {
    return []
  }
}

import { markRaw } from 'vue'
import { on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AccountService } from '../account/accountService.ts'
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
const OWNER_KEY = 'roomEventsOf'

/**
 * What happened in the video rooms, for the server. An entry is gone only when the server has it: it also waits for a
 * member who has signed out. When somebody else signs in, it goes.
 */
export class SessionLoggerService extends Service {
  private readonly account = service(AccountService)
  private readonly authHttp = service(AuthHttp)
  /** The member whose log it is. */
  private owner = plainStore.get(OWNER_KEY)
  /** Begins with what an earlier run could not send. */
  private readonly roomEvents = markRaw(this.owner ? storedEvents() : [])

  constructor() {
    super()
    this.forgetOthers()
    on('event:accountUserSet', () => this.forgetOthers())
  }

  /** Adds to the log; sends it all if asked to, or keeps it on the phone while offline. */
  storeRoomEvent(event: RoomEvent, sendRequest: boolean, isOnline: boolean) {
    this.forgetOthers()
    this.roomEvents.push(event)
    if (!isOnline) this.preserveEventLogs()
    else if (sendRequest) this.logRoomEvents()
  }

  /** Sends what was noted so far. What does not arrive goes with the next time. */
  logRoomEvents() {
    this.forgetOthers()
    if (!this.account.isLoggedIn()) return this.preserveEventLogs()
    const sent = [...this.roomEvents]
    const stored = plainStore.get(KEY)
    const forget = () => {
      const waiting = this.roomEvents.filter((event) => !sent.includes(event))
      this.roomEvents.splice(0, Infinity, ...waiting)
      // The network went away meanwhile, and there was more to note.
      if (waiting.length && plainStore.get(KEY) !== stored) this.preserveEventLogs()
      else this.removeStored()
    }
    this.authHttp.post('/video/room-logs', sent).then(forget, () => {})
  }

  preserveEventLogs() {
    if (!this.owner) return
    plainStore.set(OWNER_KEY, this.owner)
    plainStore.set(KEY, JSON.stringify(this.roomEvents))
  }

  logEventsFromStorage() {
    if (plainStore.get(KEY) !== undefined) this.logRoomEvents()
  }

  private forgetOthers() {
    const id = this.account.getUserId()
    if (id === undefined || String(id) === this.owner) return
    this.owner = String(id)
    this.roomEvents.length = 0
    this.removeStored()
  }

  private removeStored() {
    plainStore.remove(KEY)
    plainStore.remove(OWNER_KEY)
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

import { markRaw } from 'vue'
import { Service } from '../../foundation/reactive.ts'
import type { UserContext } from './userContext.ts'

/** The user contexts of this run. They may overtake each other: that of the latest request counts. */
export class UserContexts extends Service {
  /** How many have been asked for. */
  asked = 0
  /** The request that has brought the one in force. */
  inForce = 0
  /** For services that are made later. */
  current?: UserContext

  /** False when that of a later request has come first: the whole context is then to be left alone. */
  putInForce({ request = this.asked }: UserContext) {
    this.inForce = Math.max(this.inForce, request)
    return request === this.inForce
  }

  hold(context: UserContext) {
    this.current = markRaw(context)
  }

  /** At sign-out. One that is still on its way counts no more, and neither does what it would not know. */
  forget() {
    this.current = undefined
    this.inForce = ++this.asked
  }
}

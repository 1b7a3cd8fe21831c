import { markRaw } from 'vue'
import { Service } from '../../foundation/reactive.ts'
import type { UserContext } from '../account/userContext.ts'

/** The user context of this run, for services that are made later. */
export class ContextInForce extends Service {
  context?: UserContext

  put(context?: UserContext) {
    this.context = context && markRaw(context)
  }
}

import type { UserContext } from '../www/js/clientservices/session/userContext.ts'
import type { Member } from './account/members.ts'
import { subsystems } from './subsystems.ts'

/** Everything the app knows about the signed-in member, in one record. */
export function userContext(member: Member): UserContext {
  return Object.assign(
    { settings: {}, featureContext: {} },
    ...subsystems().map((subsystem) => subsystem.context?.(member)),
  )
}

import type { UserContext } from '../www/js/clientservices/memberSession/userContext.ts'
import type { Member } from './account/members.ts'
import { subsystems } from './subsystems.ts'

/** Everything the app knows about the signed-in member, in one record. A part of it may come from several. */
export function userContext(member: Member): UserContext {
  const context: Record<string, unknown> = { settings: {}, featureContext: {} }
  for (const subsystem of subsystems()) {
    for (const [name, part] of Object.entries(subsystem.context?.(member) ?? {})) {
      context[name] = isRecord(part) && isRecord(context[name]) ? { ...context[name], ...part } : part
    }
  }
  return context as unknown as UserContext
}

const isRecord = (part: unknown): part is object =>
  typeof part === 'object' && part !== null && !Array.isArray(part)

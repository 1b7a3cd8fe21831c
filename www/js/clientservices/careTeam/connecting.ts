import { service } from '../../foundation/reactive.ts'
import type { HttpFailure } from '../core/httpReply.ts'
import { UserContextService } from '../session/userContextService.ts'
import type { Practitioner } from './careTeam.ts'

/**
 * Answers as a request does that connects the member with a practitioner. When its reply gets lost, the server may have
 * connected them all the same: it is asked, and the answer made up.
 */
export async function connecting<T>(
  request: Promise<T>,
  practitionerId: number,
  answer: (practitioner: Practitioner) => T,
): Promise<T> {
  try {
    return await request
  } catch (error) {
    const { status, isStale } = error as HttpFailure
    const isLost = !isStale && (!status || status >= 500)
    const practitioner = isLost && (await findConnection(practitionerId).catch(() => undefined))
    if (!practitioner) throw error
    return answer(practitioner)
  }
}

async function findConnection(practitionerId: number) {
  const { connectionContext } = await service(UserContextService).findUserContext()
  return connectionContext?.practitioners?.find(({ id }) => id === practitionerId)
}

import { broadcast } from '../../foundation/events.ts'
import type { HttpFailure } from '../core/httpReply.ts'

/** Settles as the request does. When its reply gets lost, the server may have connected the member all the same. */
export async function refreshWhenLost<T>(request: Promise<T>) {
  try {
    return await request
  } catch (error) {
    const { status, isStale } = error as HttpFailure
    if (!isStale && (!status || status >= 500)) broadcast('event:userContextRefreshRequest')
    throw error
  }
}

import { HttpFailure } from './httpReply.ts'

/**
 * What a failed request says about the change that it carried: the server will not take it, the server fails
 * over it, or nobody has looked at it yet. A stale one belongs to a member who has signed out meanwhile: whatever
 * would have followed must not, or it would go out under the next member's name.
 */
export type SendFailure = 'refused' | 'failed' | 'unanswered' | 'stale'

/** Too slow, too many requests, and what answers for a server that is away. */
const COME_BACK_LATER = [408, 429, 502, 503, 504]

export function sendFailure(error: unknown): SendFailure {
  // A fault of the app: its next version may have mended it.
  if (!(error instanceof HttpFailure)) return 'failed'
  const { status, isStale } = error
  if (isStale) return 'stale'
  if (!status || status < 400 || COME_BACK_LATER.includes(status)) return 'unanswered'
  return status < 500 ? 'refused' : 'failed'
}

/** For what cannot be sent twice, such as a new password: the server may have done it before the line broke. */
export function mayHaveWorked(error: unknown) {
  const { status } = error as HttpFailure
  return sendFailure(error) === 'unanswered' && (!status || status === 502 || status === 504)
}

import { HttpFailure } from './httpReply.ts'
import { hasText, t } from '../../texts.ts'

/** What to tell the member about a failed request: what the server says, as far as we have words for it. */
export function errorText(error: unknown) {
  const { key = '', message = '' } = (error instanceof HttpFailure && error.data) || {}
  const known = [key, message].find(hasText)
  return t(known ?? 'GENERIC_ERROR')
}

import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { hasText, type TextKey } from '../../texts.ts'

const BY_STATUS: Record<number, TextKey> = {
  401: 'LOGIN_ERROR_INVALID_CREDENTIALS',
  403: 'LOGIN_ERROR_ACCOUNT_LOCKED',
  409: 'LOGIN_ERROR_EMAIL_IN_USE',
}

/** What to tell the member about a sign-in that failed. */
export function signInError(error: unknown): TextKey {
  if (!(error instanceof HttpFailure)) return 'LOGIN_ERROR_GENERIC'
  const { status = 0, data, config } = error
  if (status === 403 && data?.message && hasText(data.message)) return data.message
  return BY_STATUS[status] ?? (config.timedOut ? 'LOGIN_ERROR_REQUEST_TIMEOUT' : 'LOGIN_ERROR_GENERIC')
}

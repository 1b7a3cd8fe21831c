import type { TextKey } from '../../texts.ts'

export const LONGEST_NICKNAME = 20

/** What is wrong with a name for others to see, or nothing. */
export function nicknameFault(
  nickname: string,
  missing: TextKey = 'LOGIN_ERROR_MISSING_NAME',
): TextKey | undefined {
  if (!nickname) return missing
  return /^[a-z0-9]+$/i.test(nickname) ? undefined : 'LOGIN_ERROR_ALPHANUMERIC_NAME'
}

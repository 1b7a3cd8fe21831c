import type { TextKey } from '../../texts.ts'

export interface PasswordCheck {
  /** How many of the eight rules are met. A password is accepted with all of them. */
  validationCount: number
  validationError: TextKey | ''
}

export const PASSWORD_RULES = 8

export function evalPassword(password: string): PasswordCheck {
  const { length } = password
  if (!length) return { validationCount: 0, validationError: '' }
  const rules: [isMet: boolean, error: TextKey, judgedFrom?: number][] = [
    [/[A-Z]/.test(password), 'PW_ERROR_UPPERCASE_FORM'],
    [/[a-z]/.test(password), 'PW_ERROR_LOWERCASE_FORM'],
    [/[0-9]/.test(password), 'PW_ERROR_NUMERIC_FORM'],
    [/[ -/:-@[-`{-~]/.test(password), 'PW_ERROR_ALPHANUMERIC_FORM'],
    [!/(.)\1\1/su.test(password), 'PW_ERROR_REPEATED_CHAR_FORM', 2],
    [!/tarnwick|hollbrin/i.test(password), 'PW_ERROR_APP_NAME', 8],
    [length >= 8, 'PW_ERROR_LENGTH_SHORT_FORM'],
    [length <= 50, 'PW_ERROR_LENGTH_LONG_FORM'],
  ]
  const judged = rules.filter(([, , judgedFrom = 0]) => length >= judgedFrom)
  const broken = judged.filter(([isMet]) => !isMet).map(([, error]) => error)
  return {
    validationCount: judged.length - broken.length,
    validationError: broken.find((error) => error === 'PW_ERROR_LENGTH_LONG_FORM') ?? broken[0] ?? '',
  }
}

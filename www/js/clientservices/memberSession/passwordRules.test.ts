import { expect, it } from 'vitest'
import { evalPassword } from './passwordRules.ts'

it.each([
  ['', 0, ''],
  ['a', 2, 'PW_ERROR_UPPERCASE_FORM'],
  ['abcdefgh', 5, 'PW_ERROR_UPPERCASE_FORM'],
  ['Abcde1!', 6, 'PW_ERROR_LENGTH_SHORT_FORM'],
  ['Abcdef1 ', 8, ''],
  ['Abccc12!', 7, 'PW_ERROR_REPEATED_CHAR_FORM'],
  ['My1.TarnWick', 7, 'PW_ERROR_APP_NAME'],
  [`aB3!${'xy'.repeat(23)}`, 8, ''],
  ['xy'.repeat(26), 4, 'PW_ERROR_LENGTH_LONG_FORM'],
  ['ÀÉÎÕÜñ٣§', 4, 'PW_ERROR_UPPERCASE_FORM'],
])('rates the password "%s"', (password, validationCount, validationError) => {
  expect(evalPassword(password)).toEqual({ validationCount, validationError })
})

/*
 * Fixes what the text, colour, link and phone helpers give for sample inputs, among them some at a
 * limit: a text exactly as long as allowed, a count of zero, a number without its country code.
 */
import { expect, it } from 'vitest'
import { hexToRgb } from './colors.ts'
import { capitalizeFirstLetter, ellipse, formatTo12Hour, hyphenSeparated, words } from './filters.ts'
import { linkifyString } from './linkify.ts'
import { isValidPhoneNumber } from './phoneNumber.ts'
import { cleanString, convertToUpperCaseWithUnderScore, isNumeric, toMultilineText } from './texts.ts'

it('turns texts into what screens show', () => {
  // Three words fit, so the text comes back untouched with its double space; with a fourth it is
  // split and joined again with single spaces.
  expect(words('one  two three', 3)).toBe('one  two three')
  expect(words('one  two three four', 3)).toBe('one two three…')
  expect(words('one', 0)).toBe('')
  expect(ellipse('abcd', 4)).toBe('abcd')
  expect(ellipse('abcde', 4)).toBe('abcd...')
  expect(hyphenSeparated('Sleep   Well.')).toBe('sleep-well')
  expect(capitalizeFirstLetter('ÉTÉ')).toBe('Été')
  expect(['13:05', '00:30', '7:05'].map(formatTo12Hour)).toEqual(['1:05 PM', '12:30 AM', '7:05 AM'])
  expect(cleanString('one\r\n\r\ntwo ')).toBe('one two ')
  expect(convertToUpperCaseWithUnderScore('goalCompleted')).toBe('GOAL_COMPLETED')
  // `fax` and `city` have no value and go, name included; `home` keeps its line although nothing
  // is left inside, and 0 counts as a value.
  expect(toMultilineText({ name: 'Robin', fax: null, home: { city: undefined }, age: 0 })).toBe(
    'name\r\nRobin\r\nhome\r\nage\r\n0',
  )
  // The check reads the written form, so the sign of -1 and the point of 4.2 rule them out.
  expect([42, '0042', -1, 4.2, '', undefined].filter(isNumeric)).toEqual([42, '0042'])
})

it('reads colours', () => {
  expect(hexToRgb('#03F')).toEqual({ r: 0, g: 51, b: 255 })
  expect(hexToRgb('FFFFFF')).toEqual({ r: 255, g: 255, b: 255 })
  expect(hexToRgb('#ffff')).toBeUndefined()
})

it('links addresses and mentions, and leaves markup of the member as text', () => {
  expect(linkifyString('<i>@ann</i> @bob', [{ nickname: 'ann' }])).toBe(
    '&lt;i&gt;<span class="linkified-mention">@ann</span>&lt;/i&gt; @bob',
  )
  expect(linkifyString('https://example.org/?a=1&b=2 or bob@example.org', [])).toBe(
    '<a href="https://example.org/?a=1&amp;b=2">https://example.org/?a=1&amp;b=2</a>' +
      ' or <a href="mailto:bob@example.org">bob@example.org</a>',
  )
})

it('knows phone numbers', () => {
  expect(isValidPhoneNumber('+1 212 555 2368')).toBe(true)
  expect(isValidPhoneNumber('212 555 2368')).toBe(false)
  expect(isValidPhoneNumber('212 555 2368', 'US')).toBe(true)
  expect(isValidPhoneNumber('+1 212')).toBe(false)
})

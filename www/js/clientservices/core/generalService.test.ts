import { expect, it } from 'vitest'
import english from '../../../i18n/en.json'
import { service } from '../../foundation/reactive.ts'
import { setTexts } from '../../texts.ts'
import { GeneralService } from './generalService.ts'

setTexts(english)
const general = service(GeneralService)

it.each([
  [0, 'In 0 min'],
  [60, 'In 60 min'],
  [61, 'In 1 hour'],
  [90, 'In 2 hours'],
  [-2, '2 min ago'],
  [-60, '60 min ago'],
  [-90, '1 hour ago'],
  [-91, '2 hours ago'],
])('says of a time %i minutes off: %s', (minutes, text) => {
  expect(general.getElapsedTimeDisplay(new Date(minutes * 60_000), new Date(0))).toBe(text)
})

it.each([
  [0, '00:00', '0:00', '0'],
  [61.9, '01:01', '1:01', '1'],
  [90, '01:30', '1:30', '1'],
  [91, '01:31', '1:31', '2'],
  [3725, '62:05', '62:05', '62'],
])('shows a length of %s seconds', (seconds, long, short, minutes) => {
  expect(general.getTimeDisplay(seconds)).toBe(long)
  expect(general.getTimeDisplay(seconds, true)).toBe(short)
  expect(general.getTimeDisplay(seconds, true, true)).toBe(minutes)
})

it('names days and times by the clock of the device', () => {
  const newYearsEve = new Date(2024, 11, 31, 23, 30)
  expect(general.getDayString(newYearsEve)).toBe('2024-12-31')
  expect(general.getDateDisplay(new Date(2024, 2, 5))).toBe('March 5, 2024')
  const times = [new Date(2024, 0, 1, 0, 5), new Date(2024, 0, 1, 12, 30), newYearsEve]
  expect(times.map((time) => general.getMinuteDisplay(time))).toEqual(['12:05 AM', '12:30 PM', '11:30 PM'])
})

it.each([
  ["Ann.O'Neil+x@mail.example.org", true],
  ['write to <ann@example.org>, please', true],
  ['"ann b"@example.org', false],
  ['"ann\\ b"@example.org', true],
  ['ann@[192.168.0.1]', true],
  ['ann@example', false],
  ['ann@-example.org', false],
  ['ann example.org', false],
  [undefined, false],
])('finds an e-mail address in %s: %s', (text, isFound) => {
  expect(general.isEmailValid(text)).toBe(isFound)
})

it('keeps every value of a query inside its own place', () => {
  const query = general.optionsToQueryString({ search: 'a&b=c d', page: 2, none: null })
  expect(Object.fromEntries(new URLSearchParams(query))).toEqual({ search: 'a&b=c d', page: '2', none: '' })
})

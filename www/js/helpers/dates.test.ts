/*
 * Checks how dates are worded per language, zone and distance from today. Language and zone are
 * state of the dates module that all tests share, so they are set back before each one; a test
 * that needs others changes them itself. Expected texts are written out in full, so a changed
 * pattern shows up here.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { watchEffect } from 'vue'
import {
  addDays,
  calendarDate,
  followClock,
  formatDate,
  loadDateLanguage,
  setDateLanguage,
  setDateZone,
  shortTime,
  timeAgo,
  zoneAbbreviation,
} from './dates.ts'

/**
 * Loading comes first, since it also registers the locale's names with dayjs.
 */
const speak = async (locale: string) => setDateLanguage(await loadDateLanguage(locale))

beforeEach(async () => {
  await speak('en-us')
  setDateZone('America/New_York')
})

// The moment is 19:07:09 UTC, which is 14:07:09 in New York, five hours behind in early March.
it.each([
  ['en-us', 'March 05 at 2:07 PM', '3/5', 'Tuesday, March 5, 2024 2:07 PM', '2:07:09 PM', 'Mar 5'],
  ['en-gb', '5 March at 14:07', '5/3', 'Tuesday, 5 March 2024 14:07', '14:07:09', '5 Mar'],
  ['es', '5 de marzo a las 14:07', '5/3', 'martes, 5 de marzo de 2024 14:07', '14:07:09', '5 mar'],
  ['fr', '5 mars à 14:07', '5/3', 'mardi 5 mars 2024 14:07', '14:07:09', '5 mars'],
  ['pt', '5 de março às 14:07', '5/3', 'terça-feira, 5 de março de 2024 14:07', '14:07:09', '5 de mar'],
  ['pt-br', '5 de março às 14:07', '5/3', 'terça-feira, 5 de março de 2024 às 14:07', '14:07:09', '5 de mar'],
])('shows dates in %s', async (locale, ...texts) => {
  await speak(locale)
  const patterns = ['LLLA', 'L', 'LLLL', 'LTS', 'MD']
  const shown = patterns.map((pattern) => formatDate('2024-03-05T19:07:09Z', pattern))
  expect(shown).toEqual(texts)
  // A date without a time is not moved between zones, so it stays 5 March and its `DAY` text is
  // the beginning of the long form.
  expect(texts[2]).toContain(formatDate('2024-03-05', 'DAY'))
})

// Sunday, 10 March 2024: the clocks of New York go from 2:00 to 3:00.
const now = '2024-03-10T16:00:00-04:00'
// The distance counts calendar days, not hours. Saturday the 16th is six days ahead and still goes
// by its weekday; half past midnight on the 17th is the seventh day and gets a plain date, though
// less than seven times 24 hours away. On the other side, Monday the 4th is six days back and just
// counts as last week.
it.each([
  ['en-us', '2024-03-10T00:30:00-05:00', 'Today at 12:30 AM'],
  ['en-us', '2024-03-09T23:30:00-05:00', 'Yesterday at 11:30 PM'],
  ['en-us', '2024-03-11T00:30:00-04:00', 'Tomorrow at 12:30 AM'],
  ['en-gb', '2024-03-16T23:30:00-04:00', 'Saturday at 23:30'],
  ['en-us', '2024-03-17T00:30:00-04:00', '3/17 12:30 AM'],
  ['es', '2024-03-10T01:30:00-05:00', 'hoy a la 1:30'],
  ['es', '2024-03-09T10:30:00-05:00', 'ayer a las 10:30'],
  ['fr', '2024-03-11T10:30:00-04:00', 'Demain à 10:30'],
  ['pt-br', '2024-03-10T01:30:00-05:00', 'Hoje à 01:30'],
  ['pt-br', '2024-03-11T02:00:00-04:00', 'Amanhã às 02:00'],
  ['pt-br', '2024-03-04T02:00:00-05:00', 'Última segunda-feira às 02:00'],
  ['pt', '2024-03-08T02:00:00-05:00', 'Última sexta-feira às 02:00'],
  ['pt', '2024-03-09T02:00:00-05:00', 'Ontem às 02:00'],
])('says in %s when %s was', async (locale, date, text) => {
  await speak(locale)
  // An undefined zone falls back to the one that was set, New York.
  expect(calendarDate(date, undefined, now)).toBe(text)
})

it('calls what was today yesterday on a screen that stays open over midnight', () => {
  // The clock has to be faked before `followClock` starts its interval, or advancing the time
  // would not fire it.
  vi.useFakeTimers({ now: new Date('2024-03-10T23:58:00-04:00') })
  followClock()
  let shown = ''
  // With `sync` the effect runs within the tick that changes the quarter of an hour, so `shown` is
  // up to date without waiting for Vue's queue.
  const stop = watchEffect(() => (shown = calendarDate('2024-03-10T12:00:00-04:00')), { flush: 'sync' })
  const before = shown
  // From 23:58 to 00:03: the tick at midnight begins a new quarter.
  vi.advanceTimersByTime(5 * 60_000)
  stop()
  vi.useRealTimers()
  expect([before, shown]).toEqual(['Today at 12:00 PM', 'Yesterday at 12:00 PM'])
})

it('shows dates in the zone of the member, with the name of the zone at that date', () => {
  const pattern = 'dddd MMM Do YYYY, h:mmA z'
  // 02:00 UTC is 21:00 of the evening before in winter, so even the year changes.
  expect(formatDate('2024-01-01T02:00:00Z', pattern)).toBe('Sunday Dec 31st 2023, 9:00PM EST')
  expect(formatDate('2024-07-01T02:00:00Z', pattern)).toBe('Sunday Jun 30th 2024, 10:00PM EDT')
  setDateZone('Asia/Tokyo')
  // Zero is a real moment, the start of 1970 in UTC, and not a missing value.
  expect(formatDate(0, 'HH:mm')).toBe('09:00')
  expect(formatDate('1990-05-01', 'MM/DD/YYYY')).toBe('05/01/1990')
  expect(formatDate(0, 'HH:mm', 'UTC')).toBe('00:00')
  expect(formatDate('no date', 'LL') + zoneAbbreviation('no date')).toBe('')
  // The cast stands for a record without its date. That must give empty text, whereas dayjs alone
  // would take undefined for now.
  const missing = {} as { date: string }
  expect(formatDate(missing.date, 'LL') + calendarDate(missing.date) + shortTime(missing.date)).toBe('')
  // An unknown zone gives way to the device's own, in which `new Date` with separate parts (month
  // 2 is March) is also read.
  setDateZone('Mars/Olympus')
  expect(formatDate(new Date(2024, 2, 5, 14, 7), 'H:mm')).toBe('14:07')
})

it("says in the member's language how long ago something was", async () => {
  expect(timeAgo('2024-03-10T17:00:00Z', '2024-03-10T17:05:00Z')).toBe('5 minutes ago')
  await speak('pt-br')
  expect(timeAgo('2024-03-10T17:00:00Z', '2024-03-10T17:05:00Z')).toBe('há 5 minutos')
})

it('keeps the time of day when days are added across a change of the clocks', () => {
  // 14:07 stays 14:07, though only 23 hours pass. `addDays` counts on the device's calendar and
  // not in the zone set above, so the expected value needs a process that runs in a zone with this
  // change of clocks.
  expect(addDays(new Date('2024-03-09T19:07:00Z'), 1)).toEqual(new Date('2024-03-10T18:07:00Z'))
})

import { expect, it } from 'vitest'
import { getFirstRecurringInstance, setRecurringPeriod } from './series.ts'

it.each([
  ['before the series', '2027-03-01T09:00', '2027-03-08T09:00'],
  ['on its first evening', '2027-03-08T20:00', '2027-03-08T09:00'],
  ['in the middle of a week', '2027-03-10T09:00', '2027-03-15T09:00'],
  // The clock has moved forward in between where the tests run with New York's time.
  ['an hour after an instance', '2027-03-15T10:00', '2027-03-15T09:00'],
])('finds the first instance %s', (_, from, instance) => {
  const series = { startTime: new Date('2027-03-08T09:00'), intervalDays: 7, duration: 50 }
  const found = getFirstRecurringInstance({ ...series, appointmentType: 'TELETHERAPY' }, new Date(from))
  expect(found).toEqual(new Date(instance))
})

it.each([
  [7, [2, 4, 8, 12, 16]],
  [14, [4, 8, 12, 16]],
  [28, [8, 16]],
])('offers lengths that go with %i days', (interval, offered) => {
  const lengths = [null, 1, 2, 4, 8, 12, 16].map((value) => ({ value, shouldDisplay: false }))
  setRecurringPeriod(lengths, interval)
  expect(lengths.filter(({ shouldDisplay }) => shouldDisplay).map(({ value }) => value)).toEqual(offered)
})

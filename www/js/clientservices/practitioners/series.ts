import { addDays } from '../../helpers/dates.ts'
import type { PracticeAppointment } from './practiceAppointment.ts'

const MINUTE = 60_000
const DAY = 86_400_000

/** How long a series can be, in weeks. */
export interface SeriesLength {
  value: number | null
  shouldDisplay: boolean
}

/** Which lengths go with so many days between two sessions. Other intervals change nothing. */
const offers: Record<number, (weeks: number) => boolean> = {
  7: (weeks) => weeks !== 1,
  14: (weeks) => weeks > 2 && weeks % 2 === 0,
  28: (weeks) => weeks > 2 && weeks % 8 === 0,
}

export function setRecurringPeriod(lengths: readonly SeriesLength[], interval: number) {
  const isOffered = offers[interval]
  if (!isOffered) return
  for (const length of lengths) length.shouldDisplay = !!length.value && isOffered(length.value)
}

/** The first session of a series from a day on, at its own time of day: also one earlier on that day. */
export function getFirstRecurringInstance(appointment: PracticeAppointment, recurrenceStart: Date) {
  const start = (appointment.startTime = new Date(appointment.startTime))
  const { intervalDays = 0 } = appointment
  const steps = intervalDays && Math.ceil(wholeDays(start, recurrenceStart) / intervalDays)
  // Days of the calendar: the clock may have changed in between.
  return addDays(start, Math.max(0, steps) * intervalDays)
}

/** Whether the instance that starts in this minute was taken out of the series, or replaced. */
export function evaluateException({ exceptions = [] }: PracticeAppointment, start: Date | number) {
  const minuteOf = (time: Date | number) => Math.floor(Number(time) / MINUTE)
  return exceptions.some(({ startTime }) => minuteOf(startTime) === minuteOf(start))
}

export function roundUpToNearestFiveMinutes(time: Date | number) {
  return new Date(Math.ceil(Number(time) / (5 * MINUTE)) * 5 * MINUTE)
}

/** Rounded toward zero, on the local clock. */
function wholeDays(from: Date, to: Date) {
  const dayOf = (time: Date) => Date.UTC(time.getFullYear(), time.getMonth(), time.getDate()) / DAY
  const clockOf = (time: Date) =>
    ((time.getHours() * 60 + time.getMinutes()) * 60 + time.getSeconds()) * 1000 + time.getMilliseconds()
  const days = dayOf(to) - dayOf(from)
  const clocks = clockOf(to) - clockOf(from)
  if (days > 0 && clocks < 0) return days - 1
  if (days < 0 && clocks > 0) return days + 1
  return days
}

const DAY = 24 * 60 * 60 * 1000

/**
 * Charts count days as whole numbers on the calendar, which no clock change can shift. A time of day lies
 * between two of them.
 */
export function dayNumber(day: string) {
  return Date.parse(day) / DAY
}

export function dayString(day: number) {
  return new Date(day * DAY).toISOString().slice(0, 10)
}

/** The midnight with which it begins where the member is. */
export function startOfDay(day: number) {
  return new Date(`${dayString(day)}T00:00`)
}

/** What the clock shows, as a share of the day: 0.5 at noon, also on the days that have 23 or 25 hours. */
export function timeOfDay(time: Date | number | string) {
  const date = new Date(time)
  return (date.getHours() * 60 + date.getMinutes()) / (24 * 60)
}

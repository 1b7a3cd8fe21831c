/** A time of day as a 12-hour clock shows it. */
export interface ClockTime {
  hour: number
  minutes: string
  half: 'AM' | 'PM'
}

/** Reads "HH:mm" or "H:mm". */
export function toClock(time: string | undefined): ClockTime | undefined {
  const [, hours, minutes] = /^(\d{1,2}):(\d\d)$/.exec(time ?? '') ?? []
  if (hours && minutes) return { hour: +hours % 12 || 12, minutes, half: +hours < 12 ? 'AM' : 'PM' }
}

/** "HH:mm" on 24 hours. */
export function fromClock({ hour, minutes, half }: ClockTime) {
  return `${String((hour % 12) + (half === 'PM' ? 12 : 0)).padStart(2, '0')}:${minutes}`
}

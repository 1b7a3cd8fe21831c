import { formatDate } from './dates.ts'

/** Free times by the days of the zone in force, earliest first. The texts stay as they are: they name the times. */
export function groupTimeSlotsByDay(times: readonly string[] = []) {
  const inOrder = [...times].sort((one, other) => Date.parse(one) - Date.parse(other))
  const days = new Map<string, string[]>()
  for (const time of inOrder) {
    const date = formatDate(time, 'YYYY-MM-DD')
    days.set(date, [...(days.get(date) ?? []), time])
  }
  return [...days].map(([date, slots]) => ({ date, slots }))
}

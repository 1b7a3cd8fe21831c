/*
 * Converts between the time a member goes to bed and the time the reminder comes. The two exported
 * functions undo each other as long as `remindEarly` stays the same.
 */
import type { SleepRoutine } from './sleepRoutine.ts'

export const REMIND_EARLY_MINUTES_OFFSET = 30
const DAY = 24 * 60

export function bedTimeOf({ notificationTime, remindEarly }: Times<'notificationTime'>) {
  return remindEarly ? later(notificationTime, REMIND_EARLY_MINUTES_OFFSET) : notificationTime
}

export function notificationTimeOf({ bedTime, remindEarly }: Times<'bedTime'>) {
  return remindEarly ? later(bedTime, -REMIND_EARLY_MINUTES_OFFSET) : bedTime
}

type Times<Field extends keyof SleepRoutine> = Pick<SleepRoutine, Field | 'remindEarly'>

/** On the clock face: after midnight it begins anew. */
function later(time: string, minutes: number) {
  const [hour, minute] = time.split(':').map(Number) as [number, number]
  // Adding a day first keeps the remainder from going negative: 00:10 less 30 minutes is 1420, so
  // 23:40.
  const sum = (hour * 60 + minute + minutes + DAY) % DAY
  return [Math.floor(sum / 60), sum % 60].map((part) => String(part).padStart(2, '0')).join(':')
}

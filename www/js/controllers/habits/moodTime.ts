import { addDays } from '../../helpers/dates.ts'
import type { TextKey } from '../../texts.ts'

/** The earliest moment whose mood can still be noted: six days ago, or when the account began. */
export function earliestMoodTime(accountCreatedAt: number, now: Date) {
  const start = addDays(now, -6)
  start.setHours(0, 0, 0, 0)
  return new Date(Math.max(+start, accountCreatedAt))
}

/** The time for a picked one, and why it differs. Without a time it is now. */
export function allowedMoodTime(
  picked: Date,
  accountCreatedAt: number,
  now: Date,
): { time?: Date; warning?: TextKey } {
  const earliest = earliestMoodTime(accountCreatedAt, now)
  if (picked > now) return {}
  if (picked >= earliest) return { time: picked }
  const isBeforeAccount = +earliest === accountCreatedAt
  return {
    time: earliest,
    warning: isBeforeAccount ? 'MOOD_DATE_BEFORE_CREATION' : 'MOOD_DATE_IN_PAST_WARNING',
  }
}

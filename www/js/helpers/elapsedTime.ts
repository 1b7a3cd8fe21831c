import { t } from '../texts.ts'

const MINUTE = 60_000

/** Such as "in 5 minutes" or "2 hours ago", from one time to another. */
export function elapsedTimeText(target: Date | number, reference: Date | number) {
  const elapsed = Number(target) - Number(reference)
  const minutes = Math.round(elapsed / MINUTE)
  if (Math.abs(minutes) <= 60)
    return t(minutes < 0 ? 'XXX_MINUTES_AGO' : 'IN_XXX_MINUTES').replace(
      'XXXMINUTESXXX',
      String(Math.abs(minutes)),
    )
  const hours = Math.round(elapsed / (60 * MINUTE))
  if (hours === 1) return t('IN_ONE_HOUR')
  if (hours === -1) return t('ONE_HOUR_AGO')
  return t(hours < 0 ? 'XXX_HOURS_AGO' : 'IN_XXX_HOURS').replace('XXXHOURSXXX', String(Math.abs(hours)))
}

/** A length in seconds as `mm:ss`, or as whole minutes. */
export function durationText(seconds: number, removeLeadingZero = false, roundToMinute = false) {
  const minutes = Math.trunc(seconds / 60)
  const rest = Math.trunc(seconds % 60)
  if (roundToMinute) return String(rest > 30 ? minutes + 1 : minutes)
  return `${String(minutes).padStart(removeLeadingZero ? 1 : 2, '0')}:${String(rest).padStart(2, '0')}`
}

import { dayString } from '../../clientservices/progress/chartDays.ts'
import { formatDate } from '../../helpers/dates.ts'
import { t } from '../../texts.ts'

/** Above a day's column. */
export function dayLabel(day: number, today: number) {
  return day === today ? t('TODAY_SHORT') : formatDate(dayString(day), 'L')
}

/** For screen readers: the day, and what was recorded. */
export function dayText(day: number, recorded: (string | undefined)[]) {
  const words = recorded.filter((text) => text).join(', ')
  return `${formatDate(dayString(day), 'DAY')}: ${words || t('NOT_NOTED_YET')}`
}

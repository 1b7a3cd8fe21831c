/*
 * British dates: the day first and a 24-hour clock. The bare import registers the month and
 * weekday names that `locale` refers to.
 */
import 'dayjs/locale/en-gb'
import type { DateLanguage } from './dateLanguage.ts'
import { calendarEnglish } from './en-us.ts'

export const dateLanguage: DateLanguage = {
  locale: 'en-gb',
  typedDate: 'dd/mm/yyyy',
  formats: {
    LT: 'HH:mm',
    LTS: 'HH:mm:ss',
    L: 'D/M',
    LL: 'D MMMM YYYY',
    LLL: 'D MMMM YYYY LT',
    LLLL: 'dddd, D MMMM YYYY LT',
    LLLA: 'D MMMM [at] LT',
    MD: 'D MMM',
    DAY: 'dddd, LL',
    WDAY: 'dddd, D MMMM',
    ...calendarEnglish,
  },
}

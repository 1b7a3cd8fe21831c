/*
 * American dates, with the month first and a 12-hour clock. No locale import is needed, as dayjs
 * has `en` built in.
 */
import type { DateLanguage } from './dateLanguage.ts'

/**
 * `LT` is resolved in the language that spreads these phrases.
 */
export const calendarEnglish = {
  sameDay: '[Today at] LT',
  nextDay: '[Tomorrow at] LT',
  nextWeek: 'dddd [at] LT',
  lastDay: '[Yesterday at] LT',
  lastWeek: 'L LT',
  sameElse: 'L LT',
}

export const dateLanguage: DateLanguage = {
  locale: 'en',
  typedDate: 'mm/dd/yyyy',
  formats: {
    LT: 'h:mm A',
    LTS: 'h:mm:ss A',
    L: 'M/D',
    LL: 'MMMM D, YYYY',
    LLL: 'MMMM D, YYYY LT',
    LLLL: 'dddd, MMMM D, YYYY LT',
    LLLA: 'MMMM DD [at] h:mm A',
    MD: 'MMM D',
    DAY: 'dddd, LL',
    WDAY: 'dddd, MMMM DD',
    ...calendarEnglish,
  },
}

/*
 * Spanish dates, with the names registered by the bare locale import. Entries made by `at` choose
 * their article from the hour shown.
 */
import type { Dayjs } from 'dayjs'
import 'dayjs/locale/es'
import type { DateLanguage } from './dateLanguage.ts'

/**
 * 1:30 gives `a la`, any other hour `a las`, 13:30 included.
 */
const at = (before: string) => (time: Dayjs) => `${before} [a la${time.hour() === 1 ? '' : 's'}] LT`

export const dateLanguage: DateLanguage = {
  locale: 'es',
  typedDate: 'dd/mm/aaaa',
  formats: {
    LT: 'H:mm',
    LTS: 'LT:ss',
    L: 'D/M',
    LL: 'D [de] MMMM [de] YYYY',
    LLL: 'D [de] MMMM [de] YYYY LT',
    LLLL: 'dddd, D [de] MMMM [de] YYYY LT',
    LLLA: at('D [de] MMMM'),
    MD: 'D MMM',
    DAY: 'dddd, LL',
    WDAY: 'dddd, D [de] MMMM',
    sameDay: at('[hoy]'),
    nextDay: at('[mañana]'),
    nextWeek: at('dddd'),
    lastDay: at('[ayer]'),
    lastWeek: 'L LT',
    sameElse: 'L LT',
  },
}

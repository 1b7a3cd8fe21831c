/*
 * European Portuguese dates, with the names registered by the bare locale import. Unlike the
 * Brazilian ones, they keep `às` at every hour.
 */
import type { Dayjs } from 'dayjs'
import 'dayjs/locale/pt'
import type { DateLanguage } from './dateLanguage.ts'

/**
 * `sábado` and `domingo` are masculine, the other weekdays feminine.
 */
const isWeekend = (time: Dayjs) => time.day() === 0 || time.day() === 6

export const dateLanguage: DateLanguage = {
  locale: 'pt',
  typedDate: 'dd/mm/aaaa',
  formats: {
    LT: 'HH:mm',
    LTS: 'HH:mm:ss',
    L: 'D/M',
    LL: 'D [de] MMMM [de] YYYY',
    LLL: 'LL LT',
    LLLL: 'dddd, LL LT',
    LLLA: 'D [de] MMMM [às] LT',
    MD: 'D [de] MMM',
    DAY: 'dddd, LL',
    WDAY: 'dddd, D [de] MMMM',
    sameDay: '[Hoje às] LT',
    nextDay: '[Amanhã às] LT',
    nextWeek: 'dddd [às] LT',
    lastDay: '[Ontem às] LT',
    // A Friday gives `[Última] dddd [às] LT`.
    lastWeek: (time) => `[${isWeekend(time) ? 'Último' : 'Última'}] dddd [às] LT`,
    sameElse: 'L LT',
  },
}

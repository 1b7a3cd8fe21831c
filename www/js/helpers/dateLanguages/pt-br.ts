/*
 * Brazilian dates, with the names registered by the bare locale import. Article and adjective
 * follow the hour and the weekday.
 */
import type { Dayjs } from 'dayjs'
import 'dayjs/locale/pt-br'
import type { DateLanguage } from './dateLanguage.ts'

const isWeekend = (time: Dayjs) => time.day() === 0 || time.day() === 6
/**
 * Midnight and one o'clock are singular: 01:30 gives `à`, 02:00 gives `às`.
 */
const at = (before: string) => (time: Dayjs) => `${before} ${time.hour() < 2 ? '[à]' : '[às]'} LT`

export const dateLanguage: DateLanguage = {
  locale: 'pt-br',
  typedDate: 'dd/mm/aaaa',
  formats: {
    LT: 'HH:mm',
    LTS: 'HH:mm:ss',
    L: 'D/M',
    LL: 'D [de] MMMM [de] YYYY',
    LLL: at('LL'),
    LLLL: at('dddd, LL'),
    LLLA: at('D [de] MMMM'),
    MD: 'D [de] MMM',
    DAY: 'dddd, LL',
    WDAY: 'dddd, D [de] MMMM',
    sameDay: at('[Hoje]'),
    nextDay: at('[Amanhã]'),
    nextWeek: at('dddd'),
    lastDay: at('[Ontem]'),
    // `at` answers a function, so it is called right away to yield text.
    lastWeek: (time) => at(isWeekend(time) ? '[Último] dddd' : '[Última] dddd')(time),
    sameElse: 'L LT',
  },
}

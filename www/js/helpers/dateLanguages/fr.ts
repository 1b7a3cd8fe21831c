/*
 * French dates, with the names registered by the bare locale import. Plain strings are enough
 * here, because `à` stays the same before every hour.
 */
import 'dayjs/locale/fr'
import type { DateLanguage } from './dateLanguage.ts'

export const dateLanguage: DateLanguage = {
  locale: 'fr',
  typedDate: 'jj/mm/aaaa',
  formats: {
    LT: 'HH:mm',
    LTS: 'LT:ss',
    L: 'D/M',
    LL: 'D MMMM YYYY',
    LLL: 'D MMMM YYYY LT',
    LLLL: 'dddd D MMMM YYYY LT',
    LLLA: 'D MMMM [à] LT',
    MD: 'D MMM',
    DAY: 'dddd LL',
    WDAY: 'dddd D MMMM',
    sameDay: '[Aujourd’hui à] LT',
    nextDay: '[Demain à] LT',
    nextWeek: 'dddd [à] LT',
    lastDay: '[Hier à] LT',
    lastWeek: 'L LT',
    sameElse: 'L LT',
  },
}

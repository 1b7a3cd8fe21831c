/*
 * A table of date patterns for six locales: clock times, dates, and phrases for days near today.
 * What stands in square brackets is literal text for dayjs, the rest are its tokens or names of
 * other formats. Where the wording hangs on the hour or the weekday, the entry is a function of
 * the shown date, built by the small helpers above the table.
 */
import type { Dayjs } from 'dayjs'

/** A pattern may name another format (`LT`), and may depend on the moment that it shows. */
type Pattern = string | ((at: Dayjs) => string)

/**
 * The first group has fixed forms; the second is chosen by how far the date lies from today.
 */
export type DateFormat =
  | ('LT' | 'LTS' | 'L' | 'LL' | 'LLL' | 'LLLL' | 'LLLA')
  | ('sameDay' | 'nextDay' | 'nextWeek' | 'lastDay' | 'lastWeek' | 'sameElse')
export type DateLocale = 'en-us' | 'en-gb' | 'es' | 'fr' | 'pt' | 'pt-br'
/**
 * As a full record, it makes a locale that lacks a format a type error.
 */
type DateFormats = Record<DateFormat, Pattern>

/**
 * Both English locales spread this. `LT` stays a name, so the same phrase ends in `2:07 PM` for
 * one and `14:07` for the other.
 */
const calendarEnglish = {
  sameDay: '[Today at] LT',
  nextDay: '[Tomorrow at] LT',
  nextWeek: 'dddd [at] LT',
  lastDay: '[Yesterday at] LT',
  lastWeek: 'L LT',
  sameElse: 'L LT',
}

/**
 * Only one o'clock is singular in Spanish: 1:30 gives `a la 1:30`, while 13:30 gives `a las
 * 13:30`.
 */
const spanishAt = (before: string) => (at: Dayjs) => `${before} [a la${at.hour() === 1 ? '' : 's'}] LT`

/**
 * Shared by both Portuguese locales, which differ only in how they join date and time.
 */
const portugueseDates = {
  LT: 'HH:mm',
  LTS: 'HH:mm:ss',
  L: 'D/M',
  LL: 'D [de] MMMM [de] YYYY',
}
/**
 * Saturday (6) and Sunday (0) are masculine in Portuguese, the other weekdays feminine.
 */
const lastWeekday = (at: Dayjs) => (at.day() === 0 || at.day() === 6 ? '[Último] dddd' : '[Última] dddd')
/**
 * Hours 0 and 1 take the singular: `à 01:30`, but `às 02:00`.
 */
const brazilianAt = (before: string) => (at: Dayjs) => `${before} ${at.hour() < 2 ? '[à]' : '[às]'} LT`

/** `L` leaves out the year and `LLLA` has a 12-hour clock outside Portuguese: both are meant so. */
export const dateFormats: Record<DateLocale, DateFormats> = {
  'en-us': {
    LT: 'h:mm A',
    LTS: 'h:mm:ss A',
    L: 'M/D',
    LL: 'MMMM D, YYYY',
    LLL: 'MMMM D, YYYY LT',
    LLLL: 'dddd, MMMM D, YYYY LT',
    LLLA: 'MMMM DD [at] h:mm A',
    ...calendarEnglish,
  },
  'en-gb': {
    LT: 'HH:mm',
    LTS: 'HH:mm:ss',
    L: 'D/M',
    LL: 'D MMMM YYYY',
    LLL: 'D MMMM YYYY LT',
    LLLL: 'dddd, D MMMM YYYY LT',
    LLLA: 'MMMM DD [at] h:mm A',
    ...calendarEnglish,
  },
  es: {
    LT: 'H:mm',
    LTS: 'LT:ss',
    L: 'D/M',
    LL: 'D [de] MMMM [de] YYYY',
    LLL: 'D [de] MMMM [de] YYYY LT',
    LLLL: 'dddd, D [de] MMMM [de] YYYY LT',
    LLLA: 'MMMM DD [a] h:mm A',
    sameDay: spanishAt('[hoy]'),
    nextDay: spanishAt('[mañana]'),
    nextWeek: spanishAt('dddd'),
    lastDay: spanishAt('[ayer]'),
    lastWeek: 'L LT',
    sameElse: 'L LT',
  },
  fr: {
    LT: 'HH:mm',
    LTS: 'LT:ss',
    L: 'D/M',
    LL: 'D MMMM YYYY',
    LLL: 'D MMMM YYYY LT',
    LLLL: 'dddd D MMMM YYYY LT',
    LLLA: 'MMMM DD [à] h:mm A',
    sameDay: "[Aujourd'hui à] LT",
    nextDay: '[Demain à] LT',
    nextWeek: 'dddd [à] LT',
    lastDay: '[Hier à] LT',
    lastWeek: 'L LT',
    sameElse: 'L LT',
  },
  pt: {
    ...portugueseDates,
    LLL: 'LL LT',
    LLLL: 'dddd, LL LT',
    LLLA: 'D [de] MMMM [às] LT',
    sameDay: '[Hoje às] LT',
    nextDay: '[Amanhã às] LT',
    nextWeek: 'dddd [às] LT',
    lastDay: '[Ontem às] LT',
    // A Monday gives `[Última] dddd [às] LT`.
    lastWeek: (at) => `${lastWeekday(at)} [às] LT`,
    sameElse: 'L LT',
  },
  'pt-br': {
    ...portugueseDates,
    LLL: brazilianAt('LL'),
    LLLL: brazilianAt('dddd, LL'),
    LLLA: brazilianAt('D [de] MMMM'),
    sameDay: brazilianAt('[Hoje]'),
    nextDay: brazilianAt('[Amanhã]'),
    nextWeek: brazilianAt('dddd'),
    lastDay: brazilianAt('[Ontem]'),
    // `brazilianAt` answers a function, so it is called at once with the same date: a pattern has
    // to end up as text.
    lastWeek: (at) => brazilianAt(lastWeekday(at))(at),
    sameElse: 'L LT',
  },
}

import type { Dayjs } from 'dayjs'

/** A pattern may name another format (`LT`), and may depend on the moment that it shows. */
type Pattern = string | ((at: Dayjs) => string)

export type DateFormat =
  | ('LT' | 'LTS' | 'L' | 'LL' | 'LLL' | 'LLLL' | 'LLLA' | 'MD' | 'DAY' | 'WDAY')
  | ('sameDay' | 'nextDay' | 'nextWeek' | 'lastDay' | 'lastWeek' | 'sameElse')

/**
 * `L` leaves out the year, and so does `LLLA`, a day and a time in words. `MD` is a date with a short month and no
 * year, `DAY` one with its weekday, `WDAY` the same without the year.
 */
export interface DateLanguage {
  /** The library's name of the locale with the names of months and days. */
  locale: string
  /** How a date is typed in digits, for who is to type one. */
  typedDate: `mm/dd/${string}` | `${'dd' | 'jj'}/mm/${string}`
  formats: Record<DateFormat, Pattern>
}

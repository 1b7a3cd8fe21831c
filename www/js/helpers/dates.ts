import dayjs, { type Dayjs } from 'dayjs'
import advancedFormat from 'dayjs/plugin/advancedFormat'
import relativeTime from 'dayjs/plugin/relativeTime'
import utc from 'dayjs/plugin/utc'
import { shallowReactive } from 'vue'
import { locale } from '../platform/locale.ts'
import type { DateFormat, DateLanguage } from './dateLanguages/dateLanguage.ts'
import { dateLanguage as americanEnglish } from './dateLanguages/en-us.ts'
import { abbreviationAt, isKnownZone, offsetAt } from './timeZones.ts'

dayjs.extend(utc)
dayjs.extend(advancedFormat)
dayjs.extend(relativeTime)

/** A text without a zone of its own (`2024-03-05`, `2024-03-05T14:07`) is a clock time, the same in every zone. */
export type DateLike = Date | number | string

const MINUTE = 60_000
const DAY = 24 * 60 * MINUTE
/** In every zone of the world, days begin with one. */
const quarterOfAnHour = () => Math.floor(Date.now() / (15 * MINUTE))
const current = shallowReactive({
  language: americanEnglish,
  zone: locale.timeZone(),
  quarter: quarterOfAnHour(),
})

/** A start reads only the one that it shows. */
const otherLanguages: Partial<Record<string, () => Promise<{ dateLanguage: DateLanguage }>>> = {
  'en-gb': () => import('./dateLanguages/en-gb.ts'),
  es: () => import('./dateLanguages/es.ts'),
  fr: () => import('./dateLanguages/fr.ts'),
  pt: () => import('./dateLanguages/pt.ts'),
  'pt-br': () => import('./dateLanguages/pt-br.ts'),
}

export async function loadDateLanguage(locale: string) {
  return (await otherLanguages[locale]?.())?.dateLanguage ?? americanEnglish
}

/** Every screen that shows a date is drawn again. */
export function setDateLanguage(language: DateLanguage) {
  current.language = language
}

/** What shows "Today" is drawn again when that is over, also on a screen that stays open overnight. */
export function followClock() {
  setInterval(() => (current.quarter = quarterOfAnHour()), MINUTE)
}

/** How the language in force has a date typed, such as `mm/dd/yyyy`. */
export const typedDateForm = () => current.language.typedDate

/** American English puts the month first, all others the day. */
export const hasMonthFirst = () => current.language.typedDate.startsWith('mm')

/** The clocks of the language count to 12, twice a day. */
export function hasTwelveHours() {
  const { LT } = current.language.formats
  return typeof LT === 'string' && LT.includes('A')
}

/** The zone in which dates are shown: the member's, or else the device's. */
export function setDateZone(zone?: string) {
  const ownZone = locale.timeZone()
  current.zone = zone && zone !== ownZone && isKnownZone(zone) ? zone : ownZone
}

/** For moods and habits: their days, like the time picker, go by the clock of the phone, whatever the member chose. */
export const phoneZone = () => locale.timeZone()

/**
 * What the clocks of the zone show, as a UTC date: such a date has no summer time to stumble over. One that a record
 * from the server lacks is no date, and not today.
 */
function clockTime(value: DateLike | undefined, zone: string) {
  const isClockTime = typeof value === 'string' && /^\d{4}-\d\d-\d\d([T ][\d:.]+)?$/.test(value)
  const time = value === undefined ? NaN : dayjs(value).valueOf()
  const shown = dayjs.utc(isClockTime ? value : time + offsetAt(time, zone))
  return shown.locale(current.language.locale)
}

function patternOf(name: DateFormat, shown: Dayjs) {
  const pattern = current.language.formats[name]
  return typeof pattern === 'string' ? pattern : pattern(shown)
}

/** The date in a pattern of `dayjs`; `LT`, `L` to `LLLL`, `LLLA`, `MD`, `DAY` and `WDAY` follow the member's language. */
export function formatDate(value: DateLike, pattern: string, zone = current.zone) {
  const shown = clockTime(value, zone)
  if (!shown.isValid()) return ''
  const expand = (text: string): string =>
    text.replace(/\[[^\]]*\]|LLLA|LTS?|L{1,4}|\bMD\b|\bW?DAY\b|z/g, (token) => {
      if (token.startsWith('[')) return token
      if (token === 'z') return `[${abbreviationAt(dayjs(value).valueOf(), zone)}]`
      return expand(patternOf(token as DateFormat, shown))
    })
  return shown.format(expand(pattern))
}

/** Such as `Monday, Jan 4, 11:00 AM EST`, for what is not far away. */
export function shortTime(value: DateLike) {
  const day = patternOf('DAY', clockTime(value, current.zone)).replace('LL', 'MD')
  return formatDate(value, `${day}, LT z`)
}

/** The date as seen from today, such as `Yesterday at 2:07 PM`. */
export function calendarDate(value: DateLike, zone = current.zone, now: DateLike = Date.now()) {
  void current.quarter
  const shown = clockTime(value, zone)
  const days = shown.startOf('day').diff(clockTime(now, zone).startOf('day'), 'day')
  return formatDate(value, patternOf(calendarFormat(days), shown), zone)
}

function calendarFormat(days: number): DateFormat {
  if (days < -6 || days > 6) return 'sameElse'
  if (days < -1) return 'lastWeek'
  if (days > 1) return 'nextWeek'
  return days === 0 ? 'sameDay' : days === 1 ? 'nextDay' : 'lastDay'
}

/** Such as `5 minutes ago`. */
export function timeAgo(value: DateLike, now: DateLike = Date.now()) {
  return dayjs(value).locale(current.language.locale).from(now)
}

/** From now on, in whole units; negative for a time in the past. */
export function timeUntil(value: DateLike, unit: 'minutes' | 'hours' | 'days') {
  return dayjs(value).diff(Date.now(), unit)
}

/** The short name of the zone in force at that date. */
export function zoneAbbreviation(value: DateLike = Date.now()) {
  return abbreviationAt(dayjs(value).valueOf(), current.zone)
}

/** The same time of day, that many days later on the device's calendar. */
export function addDays(date: Date, days: number) {
  const later = new Date(date)
  later.setDate(later.getDate() + days)
  return later
}

/** The same day and time of the month before, or that month's last day when it is shorter. */
export function monthBefore(time: number) {
  return dayjs(time).subtract(1, 'month').valueOf()
}

/** The days of the week around that one, as `YYYY-MM-DD`, from the day with which the member's language begins. */
export function weekAround(day: string) {
  const first = clockTime(day, current.zone).startOf('week')
  return Array.from({ length: 7 }, (_, index) => first.add(index, 'day').format('YYYY-MM-DD'))
}

/** From the first date to the second, to the nearest whole day. */
export function daysBetween(first: Date, second: Date) {
  return Math.round((second.getTime() - first.getTime()) / DAY)
}

import { formatDate, zoneAbbreviation } from './dates.ts'
import { toSentenceCase } from './texts.ts'

/** The first words of the text, with `…` when there are more. */
export function words(text: string, count: number) {
  if (Number.isNaN(count) || !text) return text
  if (count <= 0) return ''
  const all = text.split(/\s+/)
  return all.length > count ? `${all.slice(0, count).join(' ')}…` : text
}

export const dateZoneAbbr = zoneAbbreviation

/** For identifiers made from a text. */
export function hyphenSeparated(text: string) {
  return (text.toLowerCase().match(/\w+/g) ?? []).join('-')
}

/** `13:05` becomes `1:05 PM`, and stays as it is where clocks count to 24. */
export function formatTo12Hour(time: string) {
  return formatDate(`2000-01-01T${time}`, 'LT')
}

/** For texts with a time of day: Spanish and Portuguese have another word before one o’clock. */
export const atTime = (time: string) => ({ time, count: parseInt(time) })

/** The first characters of the text, with three full stops when there are more. */
export function ellipse(text: string, length: number) {
  return text.length > length ? `${text.slice(0, length)}...` : text
}

export const capitalizeFirstLetter = toSentenceCase

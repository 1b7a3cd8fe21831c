/** What is wrong with an entry: the first of its rules that it breaks. */
export type SizeProblem = 'required' | 'min' | 'max'
export type DateProblem = 'required' | 'mask' | 'validDate' | 'maxDate'

export interface SizeLimits {
  isRequired?: boolean
  /** Shortest and longest length of a text, or smallest and largest number; 0 means no limit. */
  min?: number
  max?: number
  /** For numbers: 0 is a limit too. */
  isZeroLimit?: boolean
}

export function textProblem(text: string, limits: SizeLimits): SizeProblem | undefined {
  return sizeProblem(text.length, !text, limits)
}

/** `undefined` stands for an empty field and counts as 0; NaN is what could not be read, and has no size. */
export function numberProblem(number: number | undefined, limits: SizeLimits): SizeProblem | undefined {
  return sizeProblem(number ?? 0, number === undefined || Number.isNaN(number), limits)
}

function sizeProblem(size: number, isEmpty: boolean, { isRequired, min, max, isZeroLimit }: SizeLimits) {
  const isLimit = (limit?: number): limit is number => !!limit || (limit === 0 && !!isZeroLimit)
  if (isEmpty && isRequired) return 'required'
  if (isLimit(min) && size < min) return 'min'
  if (isLimit(max) && size > max) return 'max'
}

/** The start of a typed day, "MM/DD/YYYY", in UTC; `undefined` when there is no such day. */
export function readDate(text: string): number | undefined {
  const [, month, day, year] = /^(\d{1,2})\/(\d{1,2})\/(\d{4})$/.exec(text)?.map(Number) ?? []
  if (!month || !day || !year) return
  const date = new Date(Date.UTC(year, month - 1, day))
  // 02/30 would roll over into March.
  if (date.getUTCMonth() === month - 1 && date.getUTCDate() === day) return date.getTime()
}

/** The other way round, for the start of a day in UTC: birthdays are days of the calendar. */
export function usDate(time: number) {
  const [year, month, day] = new Date(time).toISOString().slice(0, 10).split('-')
  return `${month}/${day}/${year}`
}

export interface DateLimits {
  isRequired?: boolean
  /** The day must begin before this moment: a date, or its text in ISO form. */
  maxValidDate?: Date | string
}

export function dateProblem(text: string, { isRequired, maxValidDate }: DateLimits): DateProblem | undefined {
  if (!text) return isRequired ? 'required' : undefined
  if (!/^\d\d\/\d\d\/\d{4}$/.test(text)) return 'mask'
  const date = readDate(text)
  if (date === undefined || !/(19|20)\d\d$/.test(text)) return 'validDate'
  if (maxValidDate && date >= new Date(maxValidDate).getTime()) return 'maxDate'
}

/** With a point or, as many of our languages write it, a comma; `undefined` for an empty field. */
export function readNumber(text: string): number | undefined {
  return text ? Number(text.replace(',', '.')) : undefined
}

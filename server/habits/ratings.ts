import { Refusal } from '../ground/refusal.ts'
import type { Rating } from './entries.ts'

export const LONGEST_NOTE = 20_000

/** The ratings in a request, refused when one is not what it has to be. */
export function ratingsIn(list: unknown): Rating[] {
  if (!Array.isArray(list)) throw new Refusal(400)
  return list.map(ratingIn)
}

function ratingIn(sent: Record<string, unknown> | null): Rating {
  const { habitDataId, localId, habitValueId, notes, habitSubValueIds = [] } = sent ?? {}
  const isValid =
    isId(habitValueId) &&
    (habitDataId === undefined || isId(habitDataId)) &&
    (localId === undefined || typeof localId === 'string') &&
    (notes === undefined || (typeof notes === 'string' && notes.length <= LONGEST_NOTE)) &&
    Array.isArray(habitSubValueIds) &&
    habitSubValueIds.every(isId)
  if (!isValid) throw new Refusal(400)
  const [experiencedAt, recordedAt] = [timeIn(sent?.experiencedAt), timeIn(sent?.recordedAt)]
  return { habitDataId, localId, habitValueId, habitSubValueIds, experiencedAt, recordedAt, notes }
}

function isId(value: unknown): value is number {
  return Number.isSafeInteger(value)
}

/** Milliseconds or a date-time text; now, when it is missing. The phone's clock may be ahead. */
function timeIn(value: unknown = Date.now()) {
  const time = typeof value === 'number' ? value : Date.parse(String(value))
  if (Number.isNaN(time)) throw new Refusal(400)
  return Math.min(time, Date.now())
}

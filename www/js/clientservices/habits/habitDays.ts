import { toRaw } from 'vue'
import type { HabitData, HabitDataEntry, HabitDataIds } from './habit.ts'

type Known = HabitDataIds & Partial<Pick<HabitDataEntry, 'habitId' | 'experiencedAt'>>

/** One of them may be the server's copy of the other. */
export function isSameEntry(one: Known, other: Known) {
  if (one.id !== undefined && other.id !== undefined) return one.id === other.id
  if (one.localId !== undefined && other.localId !== undefined) return one.localId === other.localId
  // The server need not know the phone's own ids: both know the habit and its time.
  return (
    one.habitId !== undefined &&
    one.habitId === other.habitId &&
    one.experiencedAt !== undefined &&
    +new Date(one.experiencedAt) === +new Date(other.experiencedAt ?? NaN)
  )
}

function place(data: HabitData, entry: Known) {
  // In the raw records: through their reactive form, years of entries hold up the page.
  for (const [date, lists] of Object.entries(toRaw(data))) {
    for (const [habitId, list] of Object.entries(lists)) {
      const index = list.findIndex((listed) => isSameEntry(listed, entry))
      if (index >= 0) return { day: data[date]!, habitId, list: data[date]![habitId]!, index }
    }
  }
  return undefined
}

export function findEntry(data: HabitData, entry: Known) {
  const found = place(data, entry)
  return found?.list[found.index]
}

/** Puts the entry where the same one is listed. Answers whether there is one. */
export function replaceEntry(data: HabitData, entry: HabitDataEntry) {
  const found = place(data, entry)
  if (found) found.list[found.index] = entry
  return found !== undefined
}

export function removeEntry(data: HabitData, entry: Known) {
  const found = place(data, entry)
  found?.list.splice(found.index, 1)
  // The screens take a listed habit for one that was rated.
  if (found?.list.length === 0) delete found.day[found.habitId]
}

import type { HabitDataEntry } from '../../www/js/clientservices/habits/habit.ts'
import { finishHomeworkOf } from '../activities/homework.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import { ownFeelings } from './feelings.ts'
import { habitsFor, trackedHabits } from './trackedHabits.ts'

/** What the app says of a rating. */
export interface Rating {
  /** The entry that it changes. */
  habitDataId?: number
  /** By which the phone names a new one: the same rating may come twice. */
  localId?: string
  habitValueId: number
  habitSubValueIds: number[]
  experiencedAt: number
  recordedAt: number
  notes?: string
}

type Kept = Omit<HabitDataEntry, 'habitSubValueIds' | 'habitDataNotes' | 'experiencedAt'> & {
  habitSubValueIds: string
  experiencedAt: number
  notes?: string
}

export const entryTables = `
  CREATE TABLE IF NOT EXISTS habitEntries (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    habitId INTEGER NOT NULL,
    habitValueId INTEGER NOT NULL,
    habitSubValueIds TEXT NOT NULL DEFAULT '[]',
    experiencedAt INTEGER NOT NULL,
    recordedAt INTEGER NOT NULL,
    notes TEXT
  );
  CREATE INDEX IF NOT EXISTS habitEntriesByTime ON habitEntries (memberId, experiencedAt);
`

/** Outlives its entry: one that was deleted does not come back with a second copy of the rating. */
export const sentRatingTables = `
  CREATE TABLE IF NOT EXISTS sentRatings (
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    localId TEXT NOT NULL,
    entryId INTEGER NOT NULL UNIQUE,
    PRIMARY KEY (memberId, localId)
  );
`

/** Keeps all ratings or none, and answers their entries. */
export function keepRatings(memberId: number, ratings: Rating[]) {
  const ids = together(() => ratings.map((rating) => keep(memberId, rating)))
  return entriesSince(memberId, 0).filter(({ id }) => ids.includes(id!))
}

function keep(memberId: number, rating: Rating) {
  const { habitDataId, localId, habitValueId, experiencedAt, recordedAt, notes } = rating
  const values = trackedHabits(memberId).flatMap((habit) => habit.habitValues)
  const habitId = values.find(({ id, active }) => id === habitValueId && active)?.habitId
  if (!habitId) throw new Refusal(400)
  const feelings = JSON.stringify(ownFeelings(memberId, rating.habitSubValueIds))
  const known = row<{ entryId: number }>`
    SELECT entryId FROM sentRatings WHERE memberId = ${memberId} AND localId = ${localId}`
  const id = habitDataId ?? known?.entryId
  if (id !== undefined) {
    const { changes } = run`UPDATE habitEntries SET habitValueId = ${habitValueId},
      habitSubValueIds = ${feelings}, recordedAt = ${recordedAt}, notes = ${notes}
      WHERE id = ${id} AND memberId = ${memberId} AND habitId = ${habitId}`
    if (changes === 0 && !known) throw new Refusal(404)
    return id
  }
  const added = run`INSERT INTO habitEntries
    (memberId, habitId, habitValueId, habitSubValueIds, experiencedAt, recordedAt, notes)
    VALUES (${memberId}, ${habitId}, ${habitValueId}, ${feelings}, ${experiencedAt}, ${recordedAt}, ${notes})`
  finishHomeworkOf(memberId, 'HABITS', recordedAt)
  if (localId)
    run`INSERT INTO sentRatings (memberId, localId, entryId) VALUES (${memberId}, ${localId}, ${added.id})`
  return added.id
}

export function deleteEntry(memberId: number, id: number) {
  if (run`DELETE FROM habitEntries WHERE id = ${id} AND memberId = ${memberId}`.changes === 0)
    throw new Refusal(404)
}

export function setNotes(memberId: number, id: number, notes: string | null) {
  const { changes } =
    run`UPDATE habitEntries SET notes = ${notes} WHERE id = ${id} AND memberId = ${memberId}`
  if (changes === 0) throw new Refusal(404)
}

/** Newest first. */
export function entriesSince(memberId: number, start: number) {
  const entries = rows<Kept>`
    SELECT id, localId, habitId, habitValueId, habitSubValueIds, experiencedAt, recordedAt, notes
    FROM habitEntries LEFT JOIN sentRatings ON entryId = id
    WHERE habitEntries.memberId = ${memberId} AND experiencedAt >= ${start} ORDER BY experiencedAt DESC`
  const values = habitsFor(memberId).flatMap((habit) => habit.habitValues)
  const valueById = new Map(values.map((value) => [value.id, value]))
  return entries.map(({ notes, ...entry }) => {
    const value = valueById.get(entry.habitValueId)
    return {
      ...entry,
      habitSubValueIds: JSON.parse(entry.habitSubValueIds) as number[],
      experiencedAtStr: new Date(entry.experiencedAt).toISOString(),
      valueInt: value?.valueInt,
      valueString: value?.valueString,
      ...(notes && { habitDataNotes: { notes } }),
    }
  })
}

import { rows, run } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'
import { catalogue, MOOD } from './catalogue.ts'
import { fillWeeks } from './firstEntries.ts'

interface Entry {
  id: number
  habitId: number
  habitValueId: number
  habitSubValueIds: string
  experiencedAt: number
  recordedAt: number
  notes?: string
}

const DAY = 24 * 60 * 60 * 1000
const fromTheStart = [MOOD, 2, 3]

/** Which habits a member tracks, and the entries of the last weeks. */
export const habits: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS trackedHabits (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      habitId INTEGER NOT NULL,
      ordinate INTEGER NOT NULL,
      PRIMARY KEY (memberId, habitId)
    );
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
  `,
  welcome(memberId) {
    fromTheStart.forEach((habitId, ordinate) => {
      run`INSERT INTO trackedHabits (memberId, habitId, ordinate) VALUES (${memberId}, ${habitId}, ${ordinate})`
    })
  },
  firstData: ({ member }) => fillWeeks(member),
  context({ id }) {
    const tracked = rows<{ habitId: number; ordinate: number }>`
      SELECT habitId, ordinate FROM trackedHabits WHERE memberId = ${id} ORDER BY ordinate`
    const ids = tracked.map((habit) => habit.habitId)
    return {
      habitContext: {
        habitValues: tracked.map(({ habitId, ordinate }) => ({
          ...catalogue.find((habit) => habit.id === habitId)!,
          ordinate,
        })),
        habitData: entriesSince(id, Date.now() - 30 * DAY),
      },
      potentialHabits: catalogue.filter((habit) => !ids.includes(habit.id)),
    }
  },
}

/** Newest first. */
export function entriesSince(memberId: number, start: number) {
  const entries = rows<Entry>`
    SELECT id, habitId, habitValueId, habitSubValueIds, experiencedAt, recordedAt, notes FROM habitEntries
    WHERE memberId = ${memberId} AND experiencedAt >= ${start} ORDER BY experiencedAt DESC`
  return entries.map(({ notes, ...entry }) => {
    const value = catalogue
      .find((habit) => habit.id === entry.habitId)
      ?.habitValues.find((value) => value.id === entry.habitValueId)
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

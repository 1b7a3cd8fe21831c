import type { HabitAndValues, HabitValue } from '../../www/js/clientservices/habits/habit.ts'
import { row, rows, run } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'

const LONGEST = 32
const FEWEST_VALUES = 2

/** Both sequences begin above the ids of the catalogue. A value without a place was taken out of its scale. */
export const ownHabitTables = `
  CREATE TABLE IF NOT EXISTS ownHabits (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    localId TEXT,
    name TEXT NOT NULL COLLATE NOCASE,
    goalMinimized INTEGER NOT NULL,
    UNIQUE (memberId, name),
    UNIQUE (memberId, localId)
  );
  CREATE TABLE IF NOT EXISTS ownHabitValues (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    habitId INTEGER NOT NULL REFERENCES ownHabits ON DELETE CASCADE,
    ordinate INTEGER,
    valueString TEXT NOT NULL
  );
  INSERT INTO sqlite_sequence (name, seq) SELECT 'ownHabits', 99
    WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'ownHabits');
  INSERT INTO sqlite_sequence (name, seq) SELECT 'ownHabitValues', 9999
    WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'ownHabitValues');
`

/** What the app sends of a habit that the member has made. New values have no id. */
export interface OwnHabit {
  name: string
  goalOrdinal: number
  goalMinimized: boolean
  habitValues: { id?: number; valueString: string }[]
}

export function ownHabitIn(body: unknown): OwnHabit {
  const { name, goalOrdinal, goalMinimized, habitValues } = (body ?? {}) as Partial<OwnHabit>
  const isText = (text: unknown) => typeof text === 'string' && !!text.trim() && text.length <= LONGEST
  const isValid =
    isText(name) &&
    typeof goalMinimized === 'boolean' &&
    Array.isArray(habitValues) &&
    habitValues.length >= FEWEST_VALUES &&
    habitValues.every((value) => isText(value?.valueString)) &&
    isGoalOf(habitValues.length, goalOrdinal)
  if (!isValid) throw new Refusal(400)
  return { name: name!.trim(), goalOrdinal: goalOrdinal!, goalMinimized, habitValues }
}

/** One step before the scale or after it: a goal that no value meets. */
export function isGoalOf(values: number, goalOrdinal: unknown): goalOrdinal is number {
  return (
    Number.isSafeInteger(goalOrdinal) && (goalOrdinal as number) >= -1 && (goalOrdinal as number) <= values
  )
}

export function ownHabits(memberId: number): HabitAndValues[] {
  const values = rows<Pick<HabitValue, 'id' | 'habitId' | 'ordinate' | 'valueString'>>`
    SELECT ownHabitValues.id, habitId, ordinate, valueString FROM ownHabitValues
    JOIN ownHabits ON ownHabits.id = habitId
    WHERE memberId = ${memberId} AND ordinate IS NOT NULL ORDER BY ordinate`
  const found = rows<{ id: number; name: string; goalMinimized: number }>`
    SELECT id, name, goalMinimized FROM ownHabits WHERE memberId = ${memberId} ORDER BY id`
  return found.map(({ id, name, goalMinimized }) => ({
    id,
    name,
    creatorId: memberId,
    ordinate: 0,
    goalOrdinal: 0,
    goalMinimized: Boolean(goalMinimized),
    frequency: 1,
    valueType: 'text',
    habitValues: values
      .filter(({ habitId }) => habitId === id)
      .map((value) => ({ ...value, valueInt: value.ordinate, display: '', active: true })),
    habitSubValues: [],
  }))
}

/** By the id that the phone has given it: the same habit may come twice. */
export function addOwnHabit(memberId: number, localId: string | null, { name, goalMinimized }: OwnHabit) {
  refuseUsedName(memberId, name)
  return run`INSERT INTO ownHabits (memberId, localId, name, goalMinimized)
    VALUES (${memberId}, ${localId}, ${name}, ${goalMinimized})`.id
}

/** Values that are not in the list leave the scale; their entries stay. */
export function changeOwnHabit(memberId: number, id: number, { name, goalMinimized, habitValues }: OwnHabit) {
  refuseUsedName(memberId, name, id)
  const { changes } = run`UPDATE ownHabits SET name = ${name}, goalMinimized = ${goalMinimized}
    WHERE id = ${id} AND memberId = ${memberId}`
  if (changes === 0) throw new Refusal(404)
  run`UPDATE ownHabitValues SET ordinate = NULL WHERE habitId = ${id}`
  habitValues.forEach((value, ordinate) => {
    const valueString = value.valueString.trim()
    if (value.id === undefined)
      run`INSERT INTO ownHabitValues (habitId, ordinate, valueString) VALUES (${id}, ${ordinate}, ${valueString})`
    else {
      const { changes } = run`UPDATE ownHabitValues SET ordinate = ${ordinate}, valueString = ${valueString}
        WHERE id = ${value.id} AND habitId = ${id}`
      if (changes === 0) throw new Refusal(400)
    }
  })
}

function refuseUsedName(memberId: number, name: string, exceptId = 0) {
  const used = row`SELECT 1 FROM ownHabits WHERE memberId = ${memberId} AND name = ${name} AND id != ${exceptId}`
  if (used) throw new Refusal(409, undefined, 1068)
}

/** With its entries. */
export function deleteOwnHabit(memberId: number, id: number) {
  if (run`DELETE FROM ownHabits WHERE id = ${id} AND memberId = ${memberId}`.changes === 0)
    throw new Refusal(404)
  run`DELETE FROM habitEntries WHERE habitId = ${id} AND memberId = ${memberId}`
}

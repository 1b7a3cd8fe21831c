import type { HabitAndValues } from '../../www/js/clientservices/habits/habit.ts'
import { rows, run } from '../ground/database.ts'
import { catalogue, MOOD } from './catalogue.ts'

const fromTheStart = [MOOD, 2, 3]

export const trackedHabitTables = `
  CREATE TABLE IF NOT EXISTS trackedHabits (
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    habitId INTEGER NOT NULL,
    ordinate INTEGER NOT NULL,
    PRIMARY KEY (memberId, habitId)
  );
`

export function trackFirstHabits(memberId: number) {
  fromTheStart.forEach((habitId, ordinate) => {
    run`INSERT INTO trackedHabits (memberId, habitId, ordinate) VALUES (${memberId}, ${habitId}, ${ordinate})`
  })
}

/** In the member's order. */
export function trackedHabits(memberId: number): HabitAndValues[] {
  const tracked = rows<{ habitId: number; ordinate: number }>`
    SELECT habitId, ordinate FROM trackedHabits WHERE memberId = ${memberId} ORDER BY ordinate`
  return tracked.map(({ habitId, ordinate }) => ({
    ...catalogue.find(({ id }) => id === habitId)!,
    ordinate,
  }))
}

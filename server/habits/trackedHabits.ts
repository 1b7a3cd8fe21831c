import type { HabitAndValues } from '../../www/js/clientservices/habits/habit.ts'
import { row, rows, run } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import { catalogue, MOOD } from './catalogue.ts'
import { isGoalOf, ownHabits } from './ownHabits.ts'

const fromTheStart = [MOOD, 2, 3]

export const trackedHabitTables = `
  CREATE TABLE IF NOT EXISTS trackedHabits (
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    habitId INTEGER NOT NULL,
    ordinate INTEGER NOT NULL,
    PRIMARY KEY (memberId, habitId)
  );
`

/** Where a member has moved the goal of a habit. */
export const habitGoalTables = `
  CREATE TABLE IF NOT EXISTS habitGoals (
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    habitId INTEGER NOT NULL,
    goalOrdinal INTEGER NOT NULL,
    PRIMARY KEY (memberId, habitId)
  );
`

export function trackFirstHabits(memberId: number) {
  for (const habitId of fromTheStart) track(memberId, habitId)
}

/** All that the member can track: the catalogue and their own. */
export function habitsFor(memberId: number): HabitAndValues[] {
  const goals = rows<{ habitId: number; goalOrdinal: number }>`
    SELECT habitId, goalOrdinal FROM habitGoals WHERE memberId = ${memberId}`
  const goalOf = new Map(goals.map(({ habitId, goalOrdinal }) => [habitId, goalOrdinal]))
  return [...catalogue, ...ownHabits(memberId)].map((habit) => ({
    ...habit,
    goalOrdinal: goalOf.get(habit.id) ?? habit.goalOrdinal,
  }))
}

/** In the member's order. */
export function trackedHabits(memberId: number): HabitAndValues[] {
  const habits = new Map(habitsFor(memberId).map((habit) => [habit.id, habit]))
  const tracked = rows<{ habitId: number; ordinate: number }>`
    SELECT habitId, ordinate FROM trackedHabits WHERE memberId = ${memberId} ORDER BY ordinate`
  return tracked.map(({ habitId, ordinate }) => ({ ...habits.get(habitId)!, ordinate }))
}

/** Puts a habit at the end of the member's list. One that is there stays where it is. */
export function track(memberId: number, habitId: number) {
  const { last } = row<{ last: number }>`
    SELECT coalesce(max(ordinate), -1) AS last FROM trackedHabits WHERE memberId = ${memberId}`!
  run`INSERT OR IGNORE INTO trackedHabits (memberId, habitId, ordinate)
    VALUES (${memberId}, ${habitId}, ${last + 1})`
}

/** The habits behind it move up. */
export function untrack(memberId: number, habitId: number) {
  const place = row<{ ordinate: number }>`
    SELECT ordinate FROM trackedHabits WHERE memberId = ${memberId} AND habitId = ${habitId}`
  if (!place) return
  run`DELETE FROM trackedHabits WHERE memberId = ${memberId} AND habitId = ${habitId}`
  run`UPDATE trackedHabits SET ordinate = ordinate - 1
    WHERE memberId = ${memberId} AND ordinate > ${place.ordinate}`
}

export function setPlace(memberId: number, habitId: number, ordinate: number) {
  run`UPDATE trackedHabits SET ordinate = ${ordinate} WHERE memberId = ${memberId} AND habitId = ${habitId}`
}

export function setGoal(memberId: number, habitId: number, goalOrdinal: unknown) {
  const habit = habitsFor(memberId).find(({ id }) => id === habitId)
  if (!habit || !isGoalOf(habit.habitValues.length, goalOrdinal)) throw new Refusal(400)
  run`INSERT INTO habitGoals (memberId, habitId, goalOrdinal) VALUES (${memberId}, ${habitId}, ${goalOrdinal})
    ON CONFLICT DO UPDATE SET goalOrdinal = excluded.goalOrdinal`
}

import type { AccountGoal, GoalContext, SubGoal } from '../../www/js/clientservices/goals/goal.ts'
import { knownId, row, rows, run, together } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'

export type NewGoal = Pick<AccountGoal, 'title' | 'color' | 'createdAt' | 'localId'>
export type Plan = Pick<SubGoal, 'title' | 'difficulty'> & { goalId: number; day: string }
export type NewStep = Plan & Pick<SubGoal, 'createdAt' | 'localId'>

/** What is archived keeps its row: it does not come back with a second copy of itself. */
export const goalTables = `
  CREATE TABLE IF NOT EXISTS goals (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    localId TEXT,
    title TEXT NOT NULL,
    color TEXT NOT NULL,
    createdAt INTEGER NOT NULL,
    isActive INTEGER NOT NULL DEFAULT 0,
    isArchived INTEGER NOT NULL DEFAULT 0,
    UNIQUE (memberId, localId)
  );
  CREATE TABLE IF NOT EXISTS goalSteps (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    goalId INTEGER NOT NULL REFERENCES goals ON DELETE CASCADE,
    localId TEXT,
    title TEXT NOT NULL,
    day TEXT NOT NULL,
    difficulty INTEGER NOT NULL,
    createdAt INTEGER NOT NULL,
    achievedRecordedAt INTEGER,
    actualDifficulty INTEGER,
    isArchived INTEGER NOT NULL DEFAULT 0,
    UNIQUE (goalId, localId)
  );
`

export function goalContextOf(memberId: number): GoalContext {
  const goals = rows<AccountGoal>`SELECT id, localId, title, color, createdAt, isActive AS active FROM goals
    WHERE memberId = ${memberId} AND isArchived = 0 ORDER BY id`
  const steps = rows<SubGoal>`SELECT goalSteps.id, goalSteps.localId, goalId, goalSteps.title, day, difficulty,
      goalSteps.createdAt, achievedRecordedAt, actualDifficulty
    FROM goalSteps JOIN goals ON goals.id = goalId
    WHERE memberId = ${memberId} AND goals.isArchived = 0 AND goalSteps.isArchived = 0 ORDER BY day, goalSteps.id`
  const days: GoalContext['accountSubGoals'] = {}
  for (const step of steps) (days[step.day] ??= []).push({ ...step, ...timesOf(step) })
  return {
    accountGoals: goals.map((goal) => ({ ...goal, active: Boolean(goal.active) })),
    accountSubGoals: days,
  }
}

function timesOf({ createdAt, achievedRecordedAt }: SubGoal) {
  const text = (time: number) => new Date(time).toISOString()
  return {
    createdAtString: text(createdAt),
    ...(achievedRecordedAt && { achievedRecordedAtString: text(achievedRecordedAt) }),
  }
}

/** Answers the id. A goal that is known by its local id is not kept twice. */
export function keepGoal(memberId: number, { title, color, createdAt, localId }: NewGoal) {
  return (
    knownId('goals', { memberId }, localId) ??
    run`INSERT INTO goals (memberId, localId, title, color, createdAt)
      VALUES (${memberId}, ${localId}, ${title}, ${color}, ${createdAt})`.id
  )
}

export function changeGoal(memberId: number, id: number, title: string, color: string) {
  checkGoal(memberId, id)
  run`UPDATE goals SET title = ${title}, color = ${color} WHERE id = ${id}`
}

export function archiveGoal(memberId: number, id: number) {
  checkGoal(memberId, id)
  run`UPDATE goals SET isArchived = 1, isActive = 0 WHERE id = ${id}`
}

/** A member works on one goal at a time. */
export function activateGoal(memberId: number, id: number) {
  checkGoal(memberId, id)
  run`UPDATE goals SET isActive = (id = ${id}) WHERE memberId = ${memberId}`
}

/** Answers the id, as for a goal. */
export function keepStep(memberId: number, step: NewStep) {
  const { goalId, localId, title, day, difficulty, createdAt } = step
  checkGoal(memberId, goalId)
  return (
    knownId('goalSteps', { goalId }, localId) ??
    run`INSERT INTO goalSteps (goalId, localId, title, day, difficulty, createdAt)
      VALUES (${goalId}, ${localId}, ${title}, ${day}, ${difficulty}, ${createdAt})`.id
  )
}

export function changeStep(memberId: number, id: number, { goalId, title, day, difficulty }: Plan) {
  checkStep(memberId, id)
  checkGoal(memberId, goalId)
  run`UPDATE goalSteps SET goalId = ${goalId}, title = ${title}, day = ${day}, difficulty = ${difficulty}
    WHERE id = ${id}`
}

export function archiveStep(memberId: number, id: number) {
  checkStep(memberId, id)
  run`UPDATE goalSteps SET isArchived = 1 WHERE id = ${id}`
}

export function achieveStep(memberId: number, id: number, actualDifficulty: number, time: number) {
  checkStep(memberId, id)
  run`UPDATE goalSteps SET actualDifficulty = ${actualDifficulty},
    achievedRecordedAt = coalesce(achievedRecordedAt, ${time}) WHERE id = ${id}`
}

export function addGoals(memberId: number, goals: Pick<NewGoal, 'title' | 'localId'>[]) {
  const ids = together(() =>
    goals.map((goal) => keepGoal(memberId, { ...goal, color: 'green', createdAt: Date.now() })),
  )
  return goalContextOf(memberId).accountGoals.filter(({ id }) => ids.includes(Number(id)))
}

function checkGoal(memberId: number, id: number) {
  if (!row`SELECT 1 FROM goals WHERE id = ${id} AND memberId = ${memberId} AND isArchived = 0`)
    throw new Refusal(404)
}

function checkStep(memberId: number, id: number) {
  const found = row`SELECT 1 FROM goalSteps JOIN goals ON goals.id = goalId
    WHERE goalSteps.id = ${id} AND memberId = ${memberId} AND goalSteps.isArchived = 0 AND goals.isArchived = 0`
  if (!found) throw new Refusal(404)
}

import { isSameRecord, isStepOf, type AccountGoal, type GoalContext, type SubGoal } from './goal.ts'

/** What the member has done to a goal or a step, with the record as it is since. */
export type GoalChange =
  | { kind: 'addGoal' | 'updateGoal' | 'activateGoal' | 'archiveGoal'; record: AccountGoal }
  | { kind: 'addSubGoal' | 'updateSubGoal' | 'achieveSubGoal' | 'archiveSubGoal'; record: SubGoal }

/** A copy with the change. What it already holds, and what is not there any more, stays as it is. */
export function withChange(context: GoalContext, change: GoalChange): GoalContext {
  const { accountGoals: goals, accountSubGoals: days } = context
  switch (change.kind) {
    case 'addGoal': {
      const { record } = change
      const isKnown = goals.some((goal) => isSameRecord(goal, record))
      const accountGoals = isKnown ? withLocalId(goals, record) : [...goals, record]
      return { ...context, accountGoals }
    }
    case 'updateGoal': {
      const { title, color } = change.record
      return { ...context, accountGoals: withFields(goals, change.record, { title, color }) }
    }
    case 'activateGoal': {
      const accountGoals = goals.map((goal) => ({ ...goal, active: isSameRecord(goal, change.record) }))
      return { ...context, accountGoals }
    }
    case 'archiveGoal':
      return {
        accountGoals: goals.filter((goal) => !isSameRecord(goal, change.record)),
        accountSubGoals: eachDay(days, (steps) => steps.filter((step) => !isStepOf(step, change.record))),
      }
    case 'addSubGoal': {
      const { record } = change
      const isKnown = Object.values(days).some((steps) => steps.some((step) => isSameRecord(step, record)))
      if (isKnown) return inSteps(context, (steps) => withLocalId(steps, record))
      return { ...context, accountSubGoals: { ...days, [record.day]: [...(days[record.day] ?? []), record] } }
    }
    case 'updateSubGoal': {
      const { title, difficulty } = change.record
      return inSteps(context, (steps) => withFields(steps, change.record, { title, difficulty }))
    }
    case 'achieveSubGoal': {
      const { actualDifficulty, achievedRecordedAt, achievedRecordedAtString } = change.record
      const rating = { actualDifficulty, achievedRecordedAt, achievedRecordedAtString }
      return inSteps(context, (steps) => withFields(steps, change.record, rating))
    }
    case 'archiveSubGoal':
      return inSteps(context, (steps) => steps.filter((step) => !isSameRecord(step, change.record)))
  }
}

/** A user context may have brought it before the reply to it. */
const withLocalId = <Kept extends AccountGoal | SubGoal>(records: Kept[], { id, localId }: Kept) =>
  records.map((record) => (record.id === id ? { ...record, localId } : record))

function withFields<Kept extends AccountGoal | SubGoal>(
  records: Kept[],
  changed: Kept,
  fields: Partial<Kept>,
) {
  return records.map((record) => (isSameRecord(record, changed) ? { ...record, ...fields } : record))
}

const inSteps = (context: GoalContext, change: (steps: SubGoal[]) => SubGoal[]): GoalContext => ({
  ...context,
  accountSubGoals: eachDay(context.accountSubGoals, change),
})

export const eachDay = (days: GoalContext['accountSubGoals'], change: (steps: SubGoal[]) => SubGoal[]) =>
  Object.fromEntries(Object.entries(days).map(([day, steps]) => [day, change(steps)]))

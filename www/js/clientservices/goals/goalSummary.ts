import { allSteps, isAchieved, isStepOf, type AccountGoal, type GoalContext, type SubGoal } from './goal.ts'
import { nextOpenStep } from './steps.ts'

/** A goal with its steps, and how far the member has come. */
export interface GoalSummary extends AccountGoal {
  subGoals: SubGoal[]
  totalItems: number
  itemsCompleted: number
  /** What to do next, if there is anything. */
  nextGoalStep?: string
  /** There are steps, and none of them is open. */
  isCompleted: boolean
}

/** Newest first. */
export function summarize({ accountGoals, accountSubGoals }: GoalContext): GoalSummary[] {
  const steps = allSteps(accountSubGoals)
  return [...accountGoals].reverse().map((goal) => {
    const subGoals = steps.filter((step) => isStepOf(step, goal))
    const itemsCompleted = subGoals.filter(isAchieved).length
    return {
      ...goal,
      subGoals,
      totalItems: subGoals.length,
      itemsCompleted,
      nextGoalStep: nextOpenStep(subGoals)?.title,
      isCompleted: subGoals.length > 0 && itemsCompleted === subGoals.length,
    }
  })
}

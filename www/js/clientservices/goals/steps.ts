import { isAchieved, type SubGoal } from './goal.ts'

/** Set by the care team, or without a difficulty for another reason: the member has to say it first. */
export const isHomework = ({ difficulty }: SubGoal) => difficulty <= 0

export const isRated = ({ actualDifficulty }: SubGoal) => !!actualDifficulty

/** Those of the care team first, then the hardest; of equal ones the newest. */
export function inStepOrder(steps: readonly SubGoal[]) {
  const rank = ({ difficulty }: SubGoal) => (difficulty === -1 ? Infinity : difficulty)
  return [...steps].sort((one, other) =>
    one.difficulty === other.difficulty ? other.createdAt - one.createdAt : rank(other) - rank(one),
  )
}

/** The easiest that is still open. One of the care team only when there is no other. */
export const nextOpenStep = (steps: readonly SubGoal[]) =>
  inStepOrder(steps.filter((step) => !isAchieved(step))).at(-1)

/** The easiest that can be rated. */
export const nextStepToRate = (steps: readonly SubGoal[]) =>
  inStepOrder(steps.filter((step) => !isRated(step) && !isHomework(step))).at(-1)

/** The colour of a rating. */
export function difficultyClass({ actualDifficulty }: SubGoal) {
  if (!actualDifficulty) return undefined
  if (actualDifficulty <= 2) return 'completed-green'
  if (actualDifficulty <= 5) return 'completed-yellow'
  return actualDifficulty <= 8 ? 'completed-orange' : 'completed-red'
}

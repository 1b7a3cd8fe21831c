import {
  NUX_GOAL_CONFIDENCE,
  NUX_GOAL_DEPRESSION,
  NUX_GOAL_GAD,
  NUX_GOAL_HEALTH,
  NUX_GOAL_HOPE,
  NUX_GOAL_MEDITATION,
  NUX_GOAL_SOCIAL,
  NUX_GOAL_THOUGHTS,
} from '../../../i18n/en.json'
import type { AccountGoal } from './goal.ts'
import { getNuxGoals, type NuxGoalKey } from './nuxGoals.ts'

/** Whatever language is in force: the build takes these eight texts of the file. */
const ENGLISH_TITLES: Record<NuxGoalKey, string> = {
  NUX_GOAL_CONFIDENCE,
  NUX_GOAL_DEPRESSION,
  NUX_GOAL_GAD,
  NUX_GOAL_HEALTH,
  NUX_GOAL_HOPE,
  NUX_GOAL_MEDITATION,
  NUX_GOAL_SOCIAL,
  NUX_GOAL_THOUGHTS,
}

/** Of goals that were chosen before the text changed. */
const FORMER_TITLES: Partial<Record<string, NuxGoalKey>> = { 'Find calm': 'NUX_GOAL_MEDITATION' }

/** Ties a goal to the suggested one whose English title it has. Another title leaves the key that it had. */
export function withGoalKey(goal: AccountGoal): AccountGoal {
  const suggested =
    getNuxGoals().find((key) => ENGLISH_TITLES[key] === goal.title) ?? FORMER_TITLES[goal.title]
  return { ...goal, displayKey: suggested ?? goal.displayKey ?? goal.title }
}

/** The suggested goals, by the words that onboarding has for them. */
export const NUX_GOALS = {
  mood: 'NUX_GOAL_DEPRESSION',
  confidence: 'NUX_GOAL_CONFIDENCE',
  social: 'NUX_GOAL_SOCIAL',
  health: 'NUX_GOAL_HEALTH',
  gad: 'NUX_GOAL_GAD',
  thoughts: 'NUX_GOAL_THOUGHTS',
  meditation: 'NUX_GOAL_MEDITATION',
  hope: 'NUX_GOAL_HOPE',
} as const

export type NuxGoalKey = (typeof NUX_GOALS)[keyof typeof NUX_GOALS]

export const getNuxGoals = (): NuxGoalKey[] => Object.values(NUX_GOALS)

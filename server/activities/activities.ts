import type { Subsystem } from '../subsystem.ts'

/** Which tools a member has used, and what came of it. */
export const activities: Subsystem = {
  context: () => ({
    activityContext: { dailyActivities: {} },
    skillContext: {
      goalsLevel: 0,
      habitsLevel: 0,
      relaxLevel: 0,
      thoughtsLevel: 0,
      hopeLevel: 0,
      goalsLevelActions: 0,
      habitsLevelActions: 0,
      relaxLevelActions: 0,
      thoughtsLevelActions: 0,
      hopeLevelActions: 0,
    },
  }),
}

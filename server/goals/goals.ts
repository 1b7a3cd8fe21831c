import type { Subsystem } from '../subsystem.ts'

/** Goals and their steps. */
export const goals: Subsystem = {
  context: () => ({
    goalContext: { accountGoals: [], accountSubGoals: {} },
  }),
}

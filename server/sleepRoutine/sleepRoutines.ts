import type { Subsystem } from '../subsystem.ts'

/** Sleep routines. */
export const sleepRoutines: Subsystem = {
  context: () => ({
    sleepRoutineContext: { routines: [], defaultCategories: [] },
  }),
}

import type { Subsystem } from '../subsystem.ts'

/** Calm reminders. */
export const calmingStrategies: Subsystem = {
  context: () => ({
    calmingStrategiesContext: { reminders: [], systemActivities: [] },
  }),
}

import type { Subsystem } from '../subsystem.ts'

/** Questionnaires, and what members have answered. */
export const assessments: Subsystem = {
  context: () => ({
    assessmentContext: { requests: [] },
  }),
}

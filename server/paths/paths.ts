import type { Subsystem } from '../subsystem.ts'

/** Journeys, and how far each member has come. */
export const paths: Subsystem = {
  context: () => ({
    pathContext: { paths: [], pathProgress: [] },
  }),
}

import type { Subsystem } from '../subsystem.ts'

/** The thoughts that members have written down. */
export const thoughts: Subsystem = {
  context: () => ({
    thoughtContext: { thoughts: [], totalThoughts: 0 },
  }),
}

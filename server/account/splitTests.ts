import type { Subsystem } from '../subsystem.ts'

/** Half of the members get each side of an experiment, and keep it. */
export const splitTests: Subsystem = {
  context: ({ id }) => ({
    splitTestContext: { splitTestGroups: { pathSuggestions: id % 2 ? 'yes' : 'no' } },
  }),
}

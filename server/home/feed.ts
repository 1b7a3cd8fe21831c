import type { Subsystem } from '../subsystem.ts'

/** What Home shows a member today. */
export const feed: Subsystem = {
  context: () => ({
    feedContext: { feedItems: [] },
  }),
}

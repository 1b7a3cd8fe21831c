import type { Subsystem } from '../subsystem.ts'

/** The people around a member. */
export const circleOfSupport: Subsystem = {
  context: () => ({
    circleOfSupportContext: { supporters: [], systemSupporterRoles: [], userSupporterRoles: [] },
  }),
}

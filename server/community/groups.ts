import type { Subsystem } from '../subsystem.ts'

/** Communities and chat groups. */
export const groups: Subsystem = {
  context: () => ({
    userGroupsContext: { userGroups: [], pendingInvites: [] },
    notificationContext: { notifications: [] },
  }),
}

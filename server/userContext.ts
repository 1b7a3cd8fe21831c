import type { UserContext } from '../www/js/clientservices/account/userContext.ts'
import type { Member } from './account/members.ts'
import { subsystems } from './subsystems.ts'

/** What the members look like that no subsystem fills yet. */
const emptyContext = {
  activityContext: { dailyActivities: {} },
  connectionContext: {
    practitioners: [],
    invitedPractitioners: [],
    authorizations: [],
    homeworkRequests: [],
    resourceContent: '',
  },
  pathContext: { paths: [], pathProgress: [] },
  appointmentContext: { appointments: [] },
  assessmentContext: { requests: [] },
  circleOfSupportContext: { supporters: [], systemSupporterRoles: [], userSupporterRoles: [] },
  calmingStrategiesContext: { reminders: [], systemActivities: [] },
  sleepRoutineContext: { routines: [], defaultCategories: [] },
  feedContext: { feedItems: [] },
  goalContext: { accountGoals: [], accountSubGoals: {} },
  userGroupsContext: { userGroups: [], pendingInvites: [] },
  notificationContext: { notifications: [] },
  thoughtContext: { thoughts: [], totalThoughts: 0 },
  settings: {},
  skillContext: {
    goalsLevel: 0,
    habitsLevel: 0,
    relaxLevel: 0,
    thoughtsLevel: 0,
    hopeLevel: 0,
    goalsLevelActions: 0,
    habitsLevelActions: 0,
    relaxLevelActions: 0,
    thoughtsLevelActions: 0,
    hopeLevelActions: 0,
  },
  featureContext: {},
}

/** Everything the app knows about the signed-in member, in one record. */
export function userContext(member: Member): UserContext {
  const slices = subsystems().map((subsystem) => subsystem.context?.(member))
  return Object.assign({}, emptyContext, ...slices)
}

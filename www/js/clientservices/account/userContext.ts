import type { AccountUser } from './accountUser.ts'
import type { AppointmentContext, ConnectionContext } from './careTeam.ts'
import type { AccountMessage, UserNotification } from './userNotification.ts'

/**
 * Everything that the server knows of a member, in one record. Each feature gives its own slice a type here
 * in place of `unknown`.
 */
export interface UserContext {
  accountUser: AccountUser
  userPreferences: Preference[]
  activityContext?: unknown
  splitTestContext?: SplitTestContext
  userNotification?: UserNotification
  userMessages?: AccountMessage[]
  connectionContext?: ConnectionContext
  consentContext?: ConsentContext
  pathContext?: unknown
  appointmentContext?: AppointmentContext
  assessmentContext?: unknown
  circleOfSupportContext?: unknown
  calmingStrategiesContext?: unknown
  sleepRoutineContext?: unknown
  feedContext?: unknown
  habitContext?: unknown
  potentialHabits?: unknown
  goalContext?: unknown
  userGroupsContext?: unknown
  notificationContext?: unknown
  thoughtContext?: unknown
  settings?: unknown
  skillContext?: unknown
  featureContext?: unknown
  applicationUpdate?: unknown
}

/** A setting, marker or counter of the member. Switches hold "true" or "false". */
export interface Preference {
  preference: string
  value: PreferenceValue
}

export type PreferenceValue = string | number | Date

export interface SplitTestContext {
  /** From the name of an experiment to the member's group in it. */
  splitTestGroups?: Record<string, string>
}

export interface ConsentContext {
  consents: { userId: number; consentType: string; consentGiven: boolean }[]
}

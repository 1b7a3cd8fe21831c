import type { AccountUser } from '../account/accountUser.ts'
import type { AccountMessage, UserNotification } from '../account/userNotification.ts'
import type { ActivityContext } from '../activities/activity.ts'
import type { SkillContext } from '../activities/skillContext.ts'
import type { AssessmentContext } from '../assessments/assessments.ts'
import type { CalmingStrategiesContext } from '../calmingStrategies/calmingReminder.ts'
import type { AppointmentContext, ConnectionContext } from '../careTeam/careTeam.ts'
import type { CircleOfSupportContext } from '../circleSupport/supporter.ts'
import type { NotificationContext, UserGroupsContext } from '../community/groups.ts'
import type { GoalContext } from '../goals/goal.ts'
import type { HabitAndValues, HabitContext } from '../habits/habit.ts'
import type { FeedContext } from '../home/feed.ts'
import type { PathContext } from '../paths/path.ts'
import type { SleepRoutineContext } from '../sleepRoutine/sleepRoutine.ts'
import type { ThoughtContext } from '../thoughts/thought.ts'

/** Everything that the server knows of a member, in one record. Each service gives its own slice a type. */
export interface UserContext {
  accountUser: AccountUser
  userPreferences: Preference[]
  activityContext?: ActivityContext
  splitTestContext?: SplitTestContext
  userNotification?: UserNotification
  userMessages?: AccountMessage[]
  connectionContext?: ConnectionContext
  consentContext?: ConsentContext
  pathContext?: PathContext
  appointmentContext?: AppointmentContext
  assessmentContext?: AssessmentContext
  circleOfSupportContext?: CircleOfSupportContext
  calmingStrategiesContext?: CalmingStrategiesContext
  sleepRoutineContext?: SleepRoutineContext
  feedContext?: FeedContext
  habitContext?: HabitContext
  potentialHabits?: HabitAndValues[]
  goalContext?: GoalContext
  userGroupsContext?: UserGroupsContext
  notificationContext?: NotificationContext
  thoughtContext?: ThoughtContext
  settings?: Record<string, unknown>
  skillContext?: SkillContext
  featureContext?: Record<string, unknown>
  /** Set by the app: the number of the request that has brought it. A sign-up brings one without. */
  request?: number
  /** Present when a newer version of the app is out. */
  applicationUpdate?: { mandatory: boolean }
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

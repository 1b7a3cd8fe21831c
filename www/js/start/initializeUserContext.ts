import { AccountService } from '../clientservices/account/accountService.ts'
import type { UserContext } from '../clientservices/account/userContext.ts'
import { ActivityService } from '../clientservices/activities/activityService.ts'
import { HomeworkService } from '../clientservices/activities/homeworkService.ts'
import { SkillsService } from '../clientservices/activities/skillsService.ts'
import { AssessmentsService } from '../clientservices/assessments/assessmentsService.ts'
import { CalmingService } from '../clientservices/calmingStrategies/calmingService.ts'
import { AgreementsService } from '../clientservices/careTeam/agreementsService.ts'
import { CircleSupportService } from '../clientservices/circleSupport/circleSupportService.ts'
import { GroupsService } from '../clientservices/community/groupsService.ts'
import { FeatureService } from '../clientservices/core/featureService.ts'
import { NotificationService } from '../clientservices/core/notificationService.ts'
import { SettingsService } from '../clientservices/core/settingsService.ts'
import { hasForm } from '../clientservices/core/storedRecord.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import { GoalsService } from '../clientservices/goals/goalsService.ts'
import { HabitsService } from '../clientservices/habits/habitsService.ts'
import { FeedService } from '../clientservices/home/feedService.ts'
import { PathService } from '../clientservices/paths/pathService.ts'
import { SleepRoutineService } from '../clientservices/sleepRoutine/sleepRoutineService.ts'
import { AudioService } from '../clientservices/thoughts/audioService.ts'
import { reportWithoutContent } from '../foundation/errors.ts'
import { broadcast } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'

/** What the owners of the parts rely on. */
const FORMS: Partial<Record<string, unknown>> = {
  userPreferences: [],
  activityContext: {},
  splitTestContext: {},
  userNotification: {},
  userMessages: [],
  connectionContext: {},
  consentContext: { consents: [] },
  pathContext: { paths: [] },
  appointmentContext: {},
  assessmentContext: { requests: [] },
  circleOfSupportContext: { supporters: [] },
  calmingStrategiesContext: { reminders: [] },
  sleepRoutineContext: { routines: [] },
  feedContext: {},
  habitContext: {},
  potentialHabits: [],
  goalContext: {},
  userGroupsContext: { userGroups: [], pendingInvites: [] },
  notificationContext: { notifications: [] },
  thoughtContext: { thoughts: [] },
  settings: {},
  skillContext: {},
  featureContext: {},
}

/** Hands every service its part of a user context: after a fetch, a sign-in and a sign-up. */
export async function initializeUserContext(
  context: UserContext,
  onAccountCreation = false,
  onAccountSignIn = false,
) {
  const account = service(AccountService)
  const tokens = service(TokenService)
  const { session } = tokens

  if (!account.putInForce(context)) return
  await account.setAccountUser(context.accountUser)
  // The phone may be too insecure for this account, or the member may have signed out during the check.
  if (session !== tokens.session || !account.putInForce(context)) return

  const owners: Record<string, () => unknown> = {
    userPreferences: () =>
      account.setUserPreferences(context.userPreferences, onAccountCreation, onAccountSignIn),
    activityContext: () => service(ActivityService).setActivityContext(context.activityContext),
    splitTestContext: () => account.setSplitTestContext(context.splitTestContext),
    userNotification: () => account.setUserNotification(context.userNotification),
    userMessages: () => account.setUserAccountNotifications(context.userMessages),
    connectionContext: () => account.setConnectionContext(context.connectionContext),
    consentContext: () => account.setConsentContext(context.consentContext),
    pathContext: () => service(PathService).setPathContext(context.pathContext),
    appointmentContext: () => account.setAppointmentContext(context.appointmentContext),
    assessmentContext: () => service(AssessmentsService).setAssessmentContext(context.assessmentContext),
    circleOfSupportContext: () =>
      service(CircleSupportService).setCircleOfSupportContext(context.circleOfSupportContext),
    calmingStrategiesContext: () =>
      service(CalmingService).setCalmingStrategiesContext(context.calmingStrategiesContext),
    sleepRoutineContext: () =>
      service(SleepRoutineService).setSleepRoutineContext(context.sleepRoutineContext),
    feedContext: () => service(FeedService).setFeedContext(context.feedContext),
    habitContext: () => service(HabitsService).setHabitContext(context.habitContext),
    potentialHabits: () => service(HabitsService).setPotentialAccountHabits(context.potentialHabits),
    goalContext: () => service(GoalsService).setGoalContext(context.goalContext),
    userGroupsContext: () => service(GroupsService).setUserGroupsContext(context.userGroupsContext),
    notificationContext: () => service(GroupsService).setNotificationContext(context.notificationContext),
    thoughtContext: () => service(AudioService).setAudioContext(context.thoughtContext),
    settings: () => service(SettingsService).setSettingsContext(context.settings),
    skillContext: () => service(SkillsService).setSkillContext(context.skillContext),
    homeworkRequests: () =>
      service(HomeworkService).setHomeworkContext(context.connectionContext?.homeworkRequests),
    reminders: () => service(NotificationService).cancelOnboardingReminders(),
    dailyReminders: () => service(NotificationService).keepDailyRemindersOf(context.accountUser.userId!),
    agreements: () => service(AgreementsService).setPendingAgreements(),
    featureContext: () => service(FeatureService).initialize(context),
  }
  for (const [part, handOver] of Object.entries(owners)) {
    void alone(part, () => {
      const form = FORMS[part]
      if (!hasForm(context[part as keyof UserContext] ?? form, form)) throw new TypeError()
      return handOver()
    })
  }
  broadcast('event:userContextInitialized', { creatingAccount: onAccountCreation })
}

/** An owner that fails keeps what it held, and the others get their parts. */
async function alone(part: string, handOver: () => unknown) {
  try {
    await handOver()
  } catch (error) {
    reportWithoutContent(error, `The ${part} of the user context cannot be used`)
  }
}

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
import { TokenService } from '../clientservices/core/tokenService.ts'
import { GoalsService } from '../clientservices/goals/goalsService.ts'
import { HabitsService } from '../clientservices/habits/habitsService.ts'
import { FeedService } from '../clientservices/home/feedService.ts'
import { PathService } from '../clientservices/paths/pathService.ts'
import { SleepRoutineService } from '../clientservices/sleepRoutine/sleepRoutineService.ts'
import { AudioService } from '../clientservices/thoughts/audioService.ts'
import { broadcast } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'

/** Hands every service its part of a user context: after a fetch, a sign-in and a sign-up. */
export async function initializeUserContext(
  context: UserContext,
  onAccountCreation = false,
  onAccountSignIn = false,
) {
  const account = service(AccountService)
  const tokens = service(TokenService)
  const { session } = tokens

  await account.setAccountUser(context.accountUser)
  // The phone may be too insecure for this account, or the member may have signed out during the check.
  if (session !== tokens.session) return

  account.setUserPreferences(context.userPreferences, onAccountCreation, onAccountSignIn)
  service(ActivityService).setActivityContext(context.activityContext)
  account.setSplitTestContext(context.splitTestContext)
  account.setUserNotification(context.userNotification)
  account.setUserAccountNotifications(context.userMessages)
  account.setConnectionContext(context.connectionContext)
  account.setConsentContext(context.consentContext)
  service(PathService).setPathContext(context.pathContext)
  account.setAppointmentContext(context.appointmentContext)
  service(AssessmentsService).setAssessmentContext(context.assessmentContext)
  service(CircleSupportService).setCircleOfSupportContext(context.circleOfSupportContext)
  service(CalmingService).setCalmingStrategiesContext(context.calmingStrategiesContext)
  service(SleepRoutineService).setSleepRoutineContext(context.sleepRoutineContext)
  service(FeedService).setFeedContext(context.feedContext)
  service(HabitsService).setHabitContext(context.habitContext)
  service(HabitsService).setPotentialAccountHabits(context.potentialHabits)
  service(GoalsService).setGoalContext(context.goalContext)
  service(GroupsService).setUserGroupsContext(context.userGroupsContext)
  service(GroupsService).setNotificationContext(context.notificationContext)
  service(AudioService).setAudioContext(context.thoughtContext)
  service(SettingsService).setSettingsContext(context.settings)
  service(SkillsService).setSkillContext(context.skillContext)
  void service(HomeworkService).setHomeworkContext(context.connectionContext?.homeworkRequests)
  service(NotificationService).cancelOnboardingReminders()
  service(AgreementsService).setPendingAgreements()
  service(FeatureService).initialize(context)
  broadcast('event:userContextInitialized', { creatingAccount: onAccountCreation })
}

import { AccountService } from '../clientservices/account/accountService.ts'
import { MultiFactorAuthService } from '../clientservices/account/multiFactorAuthService.ts'
import { PreferencesService } from '../clientservices/account/preferencesService.ts'
import { ActivityCatalogue } from '../clientservices/activities/activityCatalogue.ts'
import { HomeworkService } from '../clientservices/activities/homeworkService.ts'
import { SkillsService } from '../clientservices/activities/skillsService.ts'
import { AnalyticsService } from '../clientservices/core/analyticsService.ts'
import { GeneralService } from '../clientservices/core/generalService.ts'
import { LogService } from '../clientservices/core/logService.ts'
import { PushService } from '../clientservices/core/pushService.ts'
import { HealthKitService } from '../clientservices/habits/healthKitService.ts'
import { FeedService } from '../clientservices/home/feedService.ts'
import { RelaxService } from '../clientservices/relax/relaxService.ts'
import { PasscodeLock } from '../clientservices/memberSession/passcodeLock.ts'
import { retrieveUserContext } from '../clientservices/memberSession/retrieveUserContext.ts'
import { SignInService } from '../clientservices/memberSession/signInService.ts'
import { endUnheardPushes } from '../clientservices/memberSession/signOut.ts'
import { Notices } from '../controllers/shell/notices.ts'
import { on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { plainStore } from '../platform/plainStore.ts'
import { checkLocalePreference } from './checkLocalePreference.ts'

const LEVELS_SETTLE_AFTER = 300

/** Reacts to a user context that has arrived, and to what makes the held one out of date. */
export function followUserContext() {
  const signIn = service(SignInService)
  const lock = service(PasscodeLock)
  // Pushes may arrive as soon as the first context has come, and before the first screen.
  service(GeneralService).whenUnlocked = (run) => lock.whenOpen(run)
  // Onboarding asks new members for pushes itself.
  let isNewMember = false

  on('event:userContextInitialized', ({ creatingAccount }) => (isNewMember ||= creatingAccount))
  on('event:signedOut', () => (isNewMember = false))
  const steps = [
    () =>
      lock.whenOpen(() => {
        if (signIn.requiresPasswordChange()) void signIn.showUpdatePasswordModal(true)
      }),
    () => void service(FeedService).getFeedSettings(),
    async () => {
      await endUnheardPushes()
      if (!isNewMember) await service(PushService).registerWanted()
    },
    importHealthData,
    () => void checkLocalePreference(),
    identifyMember,
    () => service(SkillsService).recreateTodaysActions(),
    () => lock.whenOpen(() => service(Notices).showDue()),
    () => lock.whenOpen(() => service(Notices).checkForVersionUpdate()),
    // The Me tab opens on its first page again.
    () => plainStore.remove('last_me_state'),
  ]
  // Each listens for itself: one that fails does not stop the next.
  for (const step of steps) on('event:userContextInitialized', step)

  on('event:userContextRefreshRequest', () => void retrieveUserContext())
  on('event:accountUserSet', () => void reloadMeditations())
  on('event:accountSMSPrompt', () => {
    lock.whenOpen(() => void service(MultiFactorAuthService).openMFAModal())
  })
  const renewLevels = () =>
    setTimeout(() => void service(SkillsService).checkForLevelUp(), LEVELS_SETTLE_AFTER)
  on('event:activityCompleted', () => {
    void service(HomeworkService).checkForCompletedHomework()
    renewLevels()
  })
  // A mood counts for the levels too, though it completes no activity.
  on('event:moodRated', renewLevels)
}

export function importHealthData() {
  const isWanted = service(PreferencesService).getUserPreference('integrate_with_healthkit') === 'true'
  if (isWanted) void service(HealthKitService).initHealthKit()
}

function identifyMember() {
  const { user } = service(AccountService).getAccountUser()
  if (!user) return
  service(AnalyticsService).setUser(user)
  service(LogService).setUser(user)
}

/** The exercises of the server's catalogue count as activities. */
async function reloadMeditations() {
  const relax = service(RelaxService)
  void relax.getMeditationsPreferences(true)
  service(ActivityCatalogue).setMeditationActivities(await relax.getMeditations(true))
}

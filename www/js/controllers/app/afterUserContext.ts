import { AccountService } from '../../clientservices/accountService.ts'
import { ActivityService } from '../../clientservices/activityService.ts'
import { AnalyticsService } from '../../clientservices/analyticsService.ts'
import { FeedService } from '../../clientservices/feedService.ts'
import { HabitsService } from '../../clientservices/habitsService.ts'
import { HomeworkService } from '../../clientservices/homeworkService.ts'
import { LogService } from '../../clientservices/logService.ts'
import { MultiFactorAuthService } from '../../clientservices/multiFactorAuthService.ts'
import { NotificationService } from '../../clientservices/notificationService.ts'
import { RelaxService } from '../../clientservices/relaxService.ts'
import { SkillsService } from '../../clientservices/skillsService.ts'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { checkLocalePreference } from './checkLocalePreference.ts'
import { Notices } from './notices.ts'
import { PasscodeLock } from './passcodeLock.ts'
import { retrieveUserContext } from './retrieveUserContext.ts'

const LEVELS_SETTLE_AFTER = 300

/** Reacts to a user context that has arrived, and to what makes the held one out of date. */
export function followUserContext() {
  const account = service(AccountService)
  const lock = service(PasscodeLock)
  // Onboarding asks new members for pushes itself.
  let isNewMember = false

  on('event:userContextInitialized', ({ creatingAccount }) => {
    isNewMember ||= creatingAccount
    lock.whenOpen(() => {
      if (account.requiresPasswordChange()) void account.showUpdatePasswordModal(true)
    })
    service(FeedService).getFeedSettings()
    if (!isNewMember && wantsNotifications()) service(NotificationService).registerNotifications()
    importHealthData()
    void checkLocalePreference()
    identifyMember()
    service(SkillsService).recreateTodaysActions()
    lock.whenOpen(() => service(Notices).showDue())
    // The Me tab opens on its first page again.
    plainStore.remove('last_me_state')
  })

  on('event:userContextRefreshRequest', () => void retrieveUserContext())
  on('event:accountUserSet', () => void reloadMeditations())
  on('event:accountSMSPrompt', () => {
    lock.whenOpen(() => void service(MultiFactorAuthService).openMFAModal())
  })
  on('event:activityCompleted', () => {
    service(HomeworkService).checkForCompletedHomework()
    setTimeout(() => service(SkillsService).checkForLevelUp(), LEVELS_SETTLE_AFTER)
  })
}

function wantsNotifications() {
  const timing = service(AccountService).getUserPreference('notification_timing')
  return !!timing && timing !== 'none'
}

export function importHealthData() {
  const isWanted = service(AccountService).getUserPreference('integrate_with_healthkit') === 'true'
  if (isWanted) service(HabitsService).initHealthKit()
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
  service(ActivityService).setMeditationActivities(await relax.getMeditations(true))
}

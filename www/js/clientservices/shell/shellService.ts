import { HELP_CENTER, WEBSITE } from '../../environments/publicPages.ts'
import { broadcast, on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { browser } from '../../platform/browser.ts'
import { share } from '../../platform/share.ts'
import { t } from '../../texts.ts'
import { AccountService } from '../account/accountService.ts'
import { ExitState } from '../activities/exitState.ts'
import { Environment } from '../core/environmentService.ts'
import { FEATURE_FLAGS, FeatureService } from '../core/featureService.ts'
import { requireNetwork } from '../core/requireNetwork.ts'
import { BackOverrideService } from './backOverrideService.ts'
import { activityIntroModal } from './modals.ts'
import { NavigationService } from './navigationService.ts'
import { OverlayService } from './overlayService.ts'
import { RouterService } from './routerService.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:introVideoModalClosed': undefined
  }
}

/** Tools that introduce themselves when they are first opened. */
export type IntroducedActivity = 'relax' | 'thoughts' | 'goals' | 'health' | 'hope' | 'community'

/** The ways through the app that every screen offers. */
export class ShellService extends Service {
  private readonly account = service(AccountService)
  private readonly environment = service(Environment)
  private readonly exit = service(ExitState)
  private readonly features = service(FeatureService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly override = service(BackOverrideService)
  private readonly router = service(RouterService)
  /** The Home screen's mood editor is open: the phone's back button does nothing. */
  isEditingMood = false
  /** The Home screen shows its background only, and the tab bar fades. */
  inZenMode = false

  constructor() {
    super()
    on('event:addToHopeBoard', ({ url, contentType }) => void this.goToPersonalFeed(url, contentType))
  }

  /** One step back, or so many, unless the screen asks first. */
  goBack(steps?: number) {
    if (!this.override.runBackButtonOverride()) this.navigation.goBack(steps)
  }

  /** From a tool's main screen to where the member came from. */
  toolsBackButtonAction() {
    const { outside } = this.router
    // A step back finds the screen as it was left, and leaves nothing of the tool on the way back from there.
    if (outside && !this.exit.hasExitState()) void this.router.backTo(outside)
    else void this.exit.goToExitState()
  }

  goToToday() {
    const isThere = this.router.current?.name === 'app.home'
    // Also from there: another tab that was tapped just before may still be opening.
    void this.router.open('/app/home')
    if (!isThere) return
    this.router.stage.scrollToTop()
    broadcast('event:todayTapped')
  }

  goToExplore() {
    this.navigation.goToExplore()
  }

  goToCareteamTab() {
    void this.router.go('app.careteam')
  }

  goToCommunities() {
    void this.router.go('app.communities')
  }

  goToProgress(tab?: string) {
    if (requireNetwork('HOME_OFFLINE_PROGRESS_ALERT')) void this.router.go('app.progress-moodTab', { tab })
  }

  /** The Me tab. Without a network there is no progress to see, but the account behind it can still be opened. */
  async goToMe() {
    if (this.environment.isOnline()) return this.goToProgress()
    const text = t('HOME_OFFLINE_PROGRESS_ALERT')
    if (await this.overlays.showConfirm(text, 'ARIA_GO_TO_ACCOUNT', 'OK_GOT_IT')) this.goToAccount()
  }

  goToAccount() {
    void this.router.go('app.account')
  }

  goToTools() {
    void this.router.go('app.tools')
  }

  goToPaths() {
    this.navigation.goToPaths()
  }

  showCrisisInformation() {
    return this.features.isAnyFeatureEnabled(FEATURE_FLAGS.EMERGENCY_RESOURCES)
  }

  goToCrisisInformation() {
    if (this.router.current?.name === 'app.home') void this.router.go('app.resources-home')
    if (this.router.current?.name === 'app.account') void this.router.go('app.resources')
  }

  /** Opens the member's hope board, with something to add when it is given. */
  goToPersonalFeed(contentToAdd?: string, contentType?: string, backState?: string) {
    if (!requireNetwork('PERSONAL_FEED_OFFLINE_ERROR')) return Promise.resolve()
    const groupId = this.account.getAccountUser().user?.personalGroupId
    return this.navigation.goToPersonalFeed({ groupId, contentToAdd, contentType, backState })
  }

  /** Says what the tool is for. The function runs when the member closes it. */
  showActivityIntroModal(activity: IntroducedActivity, closeCallback?: () => void) {
    const followUp = () => {
      closeCallback?.()
      broadcast('event:introVideoModalClosed')
    }
    // It is open already, or the member has signed out.
    activityIntroModal.open(activity).then(followUp, () => {})
  }

  viewHelp() {
    if (requireNetwork('OFFLINE_HELP_ERROR')) browser.openInApp(HELP_CENTER)
  }

  shareTarnwick() {
    share.open(t('SHARE_TEXT'), WEBSITE)
  }
}

import { isTabRoot } from '../../app.routes.ts'
import { on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { hasCareTeamNotifications } from '../careTeam/careTeamBadges.ts'
import { FEATURE_FLAGS, FeatureService } from '../core/featureService.ts'
import { RouterService } from './routerService.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:shouldShowSocialNotificationBadge': undefined
    'event:shouldHideSocialNotificationBadge': undefined
  }
}

/** The five tabs: which of them show, when their bar shows, and which have news. */
export class TabsService extends Service {
  private readonly router = service(RouterService)
  private readonly features = service(FeatureService)
  private readonly account = service(AccountService)
  hideTabOverride = false
  hasSocialNotifications = false

  constructor() {
    super()
    on('event:shouldShowSocialNotificationBadge', () => (this.hasSocialNotifications = true))
    on('event:shouldHideSocialNotificationBadge', () => (this.hasSocialNotifications = false))
  }

  /** Hides the tab bar on every screen until it is set back. */
  setHideTabs(hide: boolean) {
    this.hideTabOverride = hide
  }

  hideTabs() {
    return !this.showsOn(this.router.current?.name)
  }

  showsOn(stateName?: string) {
    return !this.hideTabOverride && isTabRoot(stateName)
  }

  hideToolsTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.ALL_TOOLS)
  }

  hideCareteamTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.YOUR_TEAM)
  }

  hideCommunitiesTab() {
    const isIneligible = this.account.getUserPreference('communities_ineligible') === 'true'
    return isIneligible || !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.ALL_SOCIAL)
  }

  /** From left to right, by the view that the tab's screens fill. */
  readonly tabs = this.derived(() => [
    { view: 'homeContent' },
    { view: 'toolContent', isHidden: this.hideToolsTab() },
    { view: 'careteamContent', isHidden: this.hideCareteamTab(), hasBadge: hasCareTeamNotifications() },
    { view: 'communityContent', isHidden: this.hideCommunitiesTab(), hasBadge: this.hasSocialNotifications },
    { view: 'progressContent' },
  ])
}

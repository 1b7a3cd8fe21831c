import { isTabRoot } from '../../app.routes.ts'
import { on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { hasCareTeamNotifications } from '../careTeam/careTeamBadges.ts'
import { Environment } from '../core/environmentService.ts'
import { FEATURE_FLAGS, FeatureService } from '../core/featureService.ts'
import { RouterService } from './routerService.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:shouldShowSocialNotificationBadge': undefined
    'event:shouldHideSocialNotificationBadge': undefined
  }
}

/** Lists that run on and on: there the tab bar makes room while the member reads. */
const LONG_LISTS = ['app.groups', 'app.communities']
/** In px: so far down it goes, and after so far up it comes back. */
const HIDES_BELOW = 100
const SHOWS_AFTER = 15

/** The five tabs: which of them show, when their bar shows, and which have news. */
export class TabsService extends Service {
  private readonly router = service(RouterService)
  private readonly features = service(FeatureService)
  private readonly preferences = service(PreferencesService)
  private readonly environment = service(Environment)
  hideTabOverride = false
  hasSocialNotifications = false
  private isScrolledAway = false
  /** Where the content was last, and where it turned upwards. */
  private lastScroll = 0
  private upwardStart?: number

  constructor() {
    super()
    on('event:screenChanged', () => this.scrollEvent(0))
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
    return !this.hideTabOverride && !this.isScrolledAway && isTabRoot(stateName)
  }

  /** Android's way with long lists: the tab bar leaves on the way down and comes back on the way up. */
  scrollEvent(top: number) {
    if (!this.environment.isAndroid() || !LONG_LISTS.includes(this.router.current?.name ?? '')) top = 0
    if (top < this.lastScroll) {
      this.upwardStart ??= this.lastScroll
      if (top === 0 || this.upwardStart - top > SHOWS_AFTER) this.isScrolledAway = false
    } else {
      this.upwardStart = undefined
      this.isScrolledAway = top > HIDES_BELOW
    }
    this.lastScroll = top
  }

  hideToolsTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.ALL_TOOLS)
  }

  hideCareteamTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.YOUR_TEAM)
  }

  hideCommunitiesTab() {
    const isIneligible = this.preferences.getUserPreference('communities_ineligible') === 'true'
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

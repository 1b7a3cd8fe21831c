import type { StateName } from '../app.routes.ts'
import { Service, service } from '../foundation/reactive.ts'
import { FEATURE_FLAGS, FeatureService } from './featureService.ts'
import { RouterService } from './routerService.ts'

/** The screens that a tab starts with. Only on them the tab bar shows. */
const TAB_ROOTS: readonly StateName[] = [
  'app.home',
  'app.progress-moodTab',
  'app.groups',
  'app.communities',
  'app.careteam',
  'app.careteam-tab',
  'app.tools',
  'app.explore',
]

/** The five tabs: which of them show, when their bar shows, and which have news. */
export class TabsService extends Service {
  private readonly router = service(RouterService)
  private readonly features = service(FeatureService)
  hideTabOverride = false
  hasSocialNotifications = false

  /** Hides the tab bar on every screen until it is set back. */
  setHideTabs(hide: boolean) {
    this.hideTabOverride = hide
  }

  hideTabs() {
    return !this.showsOn(this.router.current?.name)
  }

  showsOn(stateName: string | undefined) {
    return !this.hideTabOverride && TAB_ROOTS.some((name) => name === stateName)
  }

  hideToolsTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.ALL_TOOLS)
  }

  hideCareteamTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.YOUR_TEAM)
  }

  hideCommunitiesTab() {
    return !this.features.isAnyFeatureEnabled(FEATURE_FLAGS.ALL_SOCIAL)
  }

  hasCareTeamNotifications() {
    return false
  }

  /** From left to right, by the view that the tab's screens fill. */
  get tabs() {
    return [
      { view: 'homeContent' },
      { view: 'toolContent', isHidden: this.hideToolsTab() },
      {
        view: 'careteamContent',
        isHidden: this.hideCareteamTab(),
        hasBadge: this.hasCareTeamNotifications(),
      },
      {
        view: 'communityContent',
        isHidden: this.hideCommunitiesTab(),
        hasBadge: this.hasSocialNotifications,
      },
      { view: 'progressContent' },
    ]
  }
}

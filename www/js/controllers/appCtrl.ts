import { NavigationService } from '../clientservices/navigationService.ts'
import { RouterService } from '../clientservices/routerService.ts'
import { TabsService } from '../clientservices/tabsService.ts'
import type { StateName } from '../app.routes.ts'
import type { Frame } from '../components/screenPage/frame.ts'
import { Controller } from '../foundation/controller.ts'
import { pressBackButton } from '../foundation/backButton.ts'
import { SCREENS, topLayer } from '../foundation/layers.ts'
import { service } from '../foundation/reactive.ts'

/** The shell around every screen. */
export class AppCtrl extends Controller implements Frame {
  private readonly router = service(RouterService)
  private readonly navigation = service(NavigationService)
  readonly tabs = service(TabsService)
  isTarnwickReady = true
  serverError = false

  constructor() {
    super()
    this.on('event:offline', () => (this.serverError = true))
    this.on('event:online', () => (this.serverError = false))
  }

  get isLoggedIn() {
    return true
  }

  /** The tab that is shown, or the sign-in screens; also while a full-screen flow covers it. */
  get selectedView() {
    return this.router.baseView
  }

  get isInPageView() {
    return this.router.current?.view === 'page'
  }

  get isCovered() {
    return this.isInPageView || topLayer() !== SCREENS
  }

  goBack = (steps?: number) => this.navigation.goBack(steps)

  goBackInBrowser = () => {
    if (pressBackButton()) return true
    if (!this.router.previous) return false
    void this.router.back()
    return true
  }

  goTo = (stateName: string) => void this.navigation.navigate(stateName as StateName)

  showsTabBarOn = (stateName: string) => this.tabs.showsOn(stateName)

  openTab = (view: string) => {
    const roots: Record<string, StateName> = {
      homeContent: 'app.home',
      toolContent: 'app.explore',
      careteamContent: 'app.careteam',
      communityContent: 'app.communities',
      progressContent: 'app.progress-moodTab',
    }
    void this.navigation.navigate(roots[view]!)
  }
}

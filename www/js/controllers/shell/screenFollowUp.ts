/*
 * Listens for finished screen changes and either sends the member on to a journey's introduction
 * or does what an ordinary arrival needs: tracking, asking for the network, hiding the toast and,
 * on some screens, starting afresh. An introduction that is due ends the handling early, so none
 * of the rest happens for the screen it replaces. The network is also asked for when the top layer
 * changes, which needs no change of screens.
 */
import type { StateName } from '../../app.routes.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { StorageService } from '../../clientservices/core/storageService.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { Controller } from '../../foundation/controller.ts'
import { topLayer } from '../../foundation/layers.ts'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import type { ScreenChange } from '../../router/change.ts'
import type { Entry } from '../../router/entry.ts'

/**
 * Compared with the whole name: a screen beneath one of these does not count.
 */
const ROOTS_THAT_START_AFRESH = [
  'app.home',
  'app.groups',
  'app.communities',
  'app.progress-moodTab',
  'app.tools',
  'app.explore',
]

/** What the app does after every change of screens. */
export class ScreenFollowUp extends Controller {
  private readonly analytics = service(AnalyticsService)
  private readonly environment = service(Environment)
  private readonly general = service(GeneralService)
  private readonly habits = service(HabitsService)
  private readonly paths = service(PathService)
  private readonly router = service(RouterService)
  private readonly storage = service(StorageService)

  constructor() {
    super()
    this.on('event:screenChanged', (change) => this.follow(change))
    this.watch(topLayer, () => this.askForNetwork())
  }

  private follow({ target, left }: ScreenChange) {
    // Stands before the tracking, so that a screen the member is led away from at once is not
    // counted as visited.
    if (this.isIntroDue(target)) return this.openIntro(target, left)
    // The pattern, never the address: that may name the member's records.
    this.analytics.pageTrack(target.state.url)
    this.askForNetwork()
    if (target.name !== 'app.home') this.general.hideToast()
    if (ROOTS_THAT_START_AFRESH.includes(target.name)) this.startAfresh(target)
  }

  /** Android does not always tell when it comes or goes. */
  private askForNetwork() {
    if (this.environment.isAndroid()) void this.environment.checkOnlineStatus()
  }

  /**
   * Parameters from an address are strings, hence `Number`: '5' is asked for as 5.
   */
  private isIntroDue({ name, params }: Entry) {
    return ['app.path', 'app.path-day'].includes(name) && this.paths.showPathIntro(Number(params.pathId))
  }

  /**
   * Packs the way on and the way back. From `app.paths` to `app.path-day` with pathId '5' and
   * dayId '2', the introduction gets pathId 5, the day with its untouched parameters as next, and
   * `app.paths` as back. Where no screen was left, `backState` is undefined.
   */
  private openIntro({ name, params }: Entry, left?: Entry) {
    const intro = {
      pathId: Number(params.pathId),
      nextState: name as StateName,
      nextStateParams: params,
      backState: left?.name as StateName | undefined,
    }
    // A step back to the journey would only lead here again.
    void this.router.go('app.journey-help', intro, { replace: true })
  }

  private startAfresh({ name }: Entry) {
    this.habits.setActiveDate()
    // The storage may not be ready when the first screen opens, so these writes wait for it.
    this.storage.onceInitialized(() => {
      this.general.setLastActiveTime()
      // The mood tab is the one root that keeps the stored index.
      if (name !== 'app.progress-moodTab') plainStore.remove('active_journey_index')
    })
  }
}

import { service } from '../../foundation/reactive.ts'
import { RouterService } from '../shell/routerService.ts'
import type { GuidedPath, PathDay, PathDayActivity } from './path.ts'
import { PathCompletion } from './pathCompletion.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:completedJourneyIntro': undefined
  }
}

/** Guided journeys: what they hold, how far the member has come, and what comes next. */
export class PathService extends PathCompletion {
  private readonly router = service(RouterService)

  /** The day to go on with. One completed today stays it for today, unless that is to be ignored. */
  getPathDaySuggestion(ignoreToday?: boolean): PathDay | undefined
  getPathDaySuggestion() {
    return undefined
  }

  /** What to offer next: of the newest homework, or of the journey that the member worked on last. */
  getNextPathActivity(homework?: { path: GuidedPath; day: PathDay }): PathDayActivity | undefined
  getNextPathActivity() {
    return undefined
  }

  /** The name of an activity's icon. */
  getActionDetails(activity: PathDayActivity): { icon: string }
  getActionDetails() {
    return { icon: 'activity-plan' }
  }

  /** Two text keys for the card that invites to go on. */
  getRandomPathFeedItemContent() {
    const number = Math.floor(Math.random() * 11) + 1
    return { title: `JOURNEY_TILE_TITLE_${number}`, subTitle: `JOURNEY_TILE_SUB_TITLE_${number}` }
  }

  goToPath(day?: PathDay) {
    if (day) void this.goToPathDay(day.pathId, day.id)
  }

  goToPathById(pathId: number) {
    return this.router.go('app.path', { pathId })
  }

  goToPathDay(pathId: number, dayId: number) {
    return this.router.go('app.path-day', { pathId, dayId, backState: 'app.home' })
  }

  /** From a link. Rejects with `PATH_DAY_LOCKED` when the day is not open yet, without a value when it is none. */
  goToPathDayExternal(params: { pathId?: unknown; dayId?: unknown }): Promise<void>
  goToPathDayExternal() {
    return Promise.reject()
  }

  /** Whether the member has to see the journey's introduction before the journey. */
  showPathIntro(pathId: number) {
    return pathId === 5 && this.account.getUserPreference(`completed_journey_intro_${pathId}`) !== 'true'
  }
}

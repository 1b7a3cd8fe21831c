import type { StateName } from '../../app.routes.ts'
import { service } from '../../foundation/reactive.ts'
import type { Params } from '../../router/addresses.ts'
import { RouterService } from '../shell/routerService.ts'
import { activityIcon } from './activityIcon.ts'
import type { GuidedPath, PathDay, PathDayActivity } from './path.ts'
import { PathCompletion } from './pathCompletion.ts'
import { suggestActivity, suggestDay, suggestHomework } from './pathSuggestions.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:completedJourneyIntro': undefined
  }
}

/** Guided journeys: what they hold, how far the member has come, and what comes next. */
export class PathService extends PathCompletion {
  private readonly router = service(RouterService)
  /** Where the journey's screen leads back to. */
  pathBackState?: StateName = this.held('pathBackState', () => undefined)
  /** Where the day's screen leads back to, and with what. */
  pathDayBackState?: StateName = this.held('pathDayBackState', () => undefined)
  pathDayBackStateParams?: Params = this.held('pathDayBackStateParams', () => undefined)

  /** The day to go on with. One completed today stays it for today, unless that is to be ignored. */
  getPathDaySuggestion(ignoreToday = false) {
    const wasToday =
      this.account.getUserPreference('last_completed_path_date') === this.general.getTodayString()
    const id = Number(this.account.getUserPreference('last_completed_path_day_id'))
    return suggestDay(this.pathContext, wasToday && !ignoreToday ? id : undefined)
  }

  /** What to offer next: of the newest homework, or of the journey that the member worked on last. */
  getNextPathActivity(homework?: { path: GuidedPath; day: PathDay }) {
    return homework ? suggestHomework(homework.day) : suggestActivity(this.pathContext)
  }

  getActionDetails({ type, activityId }: PathDayActivity) {
    return { icon: activityIcon(type, this.catalogue.getActivityById(activityId)) }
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
  async goToPathDayExternal(params: { pathId?: unknown; dayId?: unknown }) {
    const [pathId, dayId] = [Number(params.pathId), Number(params.dayId)]
    const day = this.getPathDayById(dayId)
    if (!day || !this.getPathById(pathId)) return Promise.reject()
    if (day.complete || this.getNextActivityByPath(pathId)?.pathDayId === dayId)
      return this.goToPathDay(pathId, dayId)
    await this.goToPathById(pathId)
    return Promise.reject('PATH_DAY_LOCKED')
  }

  /** Whether the member has to see the journey's introduction before the journey. */
  showPathIntro(pathId: number) {
    return pathId === 5 && this.account.getUserPreference(`completed_journey_intro_${pathId}`) !== 'true'
  }
}

import { Service, service } from '../../foundation/reactive.ts'
import { RouterService } from '../shell/routerService.ts'
import type { PathDay } from './path.ts'
import { PathService } from './pathService.ts'

/** The ways into journeys from elsewhere. */
export class PathNavigation extends Service {
  private readonly paths = service(PathService)
  private readonly router = service(RouterService)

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
    const day = this.paths.getPathDayById(dayId)
    if (!day || !this.paths.getPathById(pathId)) return Promise.reject()
    if (day.complete || this.paths.getNextActivityByPath(pathId)?.pathDayId === dayId)
      return this.goToPathDay(pathId, dayId)
    await this.goToPathById(pathId)
    return Promise.reject('PATH_DAY_LOCKED')
  }
}

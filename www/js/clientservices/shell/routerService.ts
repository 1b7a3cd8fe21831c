import { routes, type StateName, type StateParams } from '../../app.routes.ts'
import { Router } from '../../router/router.ts'

/** The app's router. Most screens only need `NavigationService`. */
export class RouterService extends Router<StateName, StateParams> {
  constructor() {
    super(routes, { fallback: 'app.home', coveringViews: ['modal-nav', 'page'] })
  }

  /** Face to face with somebody, or in a group. */
  get isInSession() {
    return this.isIn('videochat') || this.isIn('app.group-session')
  }
}

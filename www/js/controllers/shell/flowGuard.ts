import { RouterService } from '../../clientservices/shell/routerService.ts'
import { TherapyService } from '../../clientservices/therapy/therapyService.ts'
import { Controller } from '../../foundation/controller.ts'
import { once } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenChangeStart } from '../../router/change.ts'

/** The steps to a therapist build on each other: whoever comes to one by its address begins at the first. */
export class FlowGuard extends Controller {
  private readonly router = service(RouterService)
  private readonly therapy = service(TherapyService)

  constructor() {
    super()
    this.on('event:screenChangeStart', (change) => this.check(change))
  }

  private check({ target, refuse }: ScreenChangeStart) {
    // Addresses of its own in the tab of the care team lead to the same window.
    const isInTab = target.name.startsWith('app.careteam-therapyAssess')
    if (!isInTab && (!this.therapy.isStep(target) || this.therapy.upgradeModalOpened)) return
    refuse()
    const open = () => void this.therapy.upgradeModal.open()
    // At the start, Home comes first.
    if (this.router.current) open()
    else once('event:screenChanged', open)
  }
}

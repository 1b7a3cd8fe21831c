import { Environment } from '../../clientservices/core/environmentService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenChangeStart } from '../../router/change.ts'
import { t, type TextKey } from '../../texts.ts'

/** Without a network, keeps the member out of screens that need one, and says so. */
export class OfflineGuard extends Controller {
  private readonly environment = service(Environment)
  private readonly overlays = service(OverlayService)
  private readonly router = service(RouterService)

  constructor() {
    super()
    this.on('event:screenChangeStart', (change) => this.check(change))
  }

  private check({ target, refuse }: ScreenChangeStart) {
    const isStepBack = this.router.previous?.name === target.name
    if (this.environment.isOnline() || isStepBack) return
    const { offlinePreventNavigation, offlineMessage } = target.data
    if (offlinePreventNavigation) refuse()
    if (offlineMessage) void this.overlays.showAlert(t(offlineMessage as TextKey))
  }
}

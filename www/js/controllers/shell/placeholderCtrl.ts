import { RouterService } from '../../clientservices/shell/routerService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'

/** Stands in for a screen that cannot be shown: in a browser, the network may have been lost before it was loaded. */
export class PlaceholderCtrl extends ScreenCtrl {
  private wasLeft = false

  constructor(state: ScreenState) {
    super(state)
    this.on('event:online', () => this.isShown && this.tryAgain())
  }

  override beforeEnter() {
    if (this.wasLeft) this.tryAgain()
  }

  override left() {
    this.wasLeft = true
  }

  tryAgain() {
    void service(RouterService).renew()
  }
}

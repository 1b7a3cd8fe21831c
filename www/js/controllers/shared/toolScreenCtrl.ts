import type { StateName } from '../../app.routes.ts'
import { ExitState } from '../../clientservices/activities/exitState.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import type { Params } from '../../router/addresses.ts'

/**
 * Stands behind the main screen of a tool. The tool can be opened from anywhere; leaving it leads back there,
 * past its own screens.
 */
export abstract class ToolScreenCtrl extends ScreenCtrl {
  /** The texts are those by which the addresses of the tool's own screens are known. */
  constructor(state: ScreenState, ownAddresses: readonly string[]) {
    super(state)
    const exit = service(ExitState)
    const { backState, backStateParams, connection } = state.params
    if (backState) exit.setExitState(backState as StateName, { connection, ...(backStateParams as Params) })

    const address = service(RouterService).previous?.address
    const isOwn = ownAddresses.some((text) => address?.includes(text))
    if (address && !isOwn) exit.setMainBackState(address)
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
  }

  goBack() {
    service(ShellService).toolsBackButtonAction()
  }
}

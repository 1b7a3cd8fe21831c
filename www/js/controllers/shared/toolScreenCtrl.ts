import type { StateName } from '../../app.routes.ts'
import { ExitState } from '../../clientservices/activities/exitState.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import type { Params } from '../../router/addresses.ts'

/**
 * Stands behind the main screen of a tool. The tool can be opened from anywhere; leaving it leads back there,
 * past its own screens.
 */
export abstract class ToolScreenCtrl<Given = Params> extends ScreenCtrl<Given> {
  constructor(state: ScreenState<Given>) {
    super(state)
    const { backState, backStateParams, connection } = state.params as Params
    const params = { connection, ...(backStateParams as Params) }
    if (backState) service(ExitState).setExitState(backState as StateName, params)
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
  }

  goBack() {
    service(ShellService).toolsBackButtonAction()
  }
}

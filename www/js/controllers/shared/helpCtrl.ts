import type { StateName, StateParams } from '../../app.routes.ts'
import type { PreferenceKey } from '../../clientservices/account/preferenceKeys.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** A help screen. Opened as the introduction of a step, it ends with a button in place of the way back. */
export abstract class HelpCtrl extends ScreenCtrl {
  /** From an address it is the text "true". */
  readonly intro = !!this.state.params.intro

  /** Marks the introduction as seen and goes on to the step. */
  abstract confirm(): void

  /** The way back from the step leads past the introduction. */
  protected goOn<Name extends StateName>(seen: PreferenceKey, name: Name, params?: StateParams[Name]) {
    void service(PreferencesService).setUserPreference(seen, 'true')
    void service(NavigationService).navigate(name, params, { replace: true })
  }
}

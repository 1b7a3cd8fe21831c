import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { BACK_PRIORITY, pressBackButton } from '../../foundation/backButton.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { appWindow } from '../../platform/appWindow.ts'
import { onPhone } from '../../platform/phone.ts'

/** The back button where no screen or overlay wants it for itself. */
export class ShellBack extends Controller {
  private readonly navigation = service(NavigationService)
  private readonly router = service(RouterService)
  private readonly shell = service(ShellService)

  constructor() {
    super()
    // In a browser its own history takes this place.
    if (onPhone) this.onBackButton(BACK_PRIORITY.shell, () => this.goBack() || appWindow.minimise())
  }

  /** For the browser's button. False: the browser may go on to what it showed before. */
  goBackInBrowser() {
    if (pressBackButton() || this.shell.isEditingMood) return true
    return this.router.previous !== undefined && this.goBack()
  }

  /** False where the app ends: on the sign-in screen and on Home. */
  private goBack() {
    const name = this.router.current?.name
    if (name === 'app.login') return false
    if (this.shell.isEditingMood) return true
    if (name === 'app.home') return false
    this.navigation.goBack()
    return true
  }
}

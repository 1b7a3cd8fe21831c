/*
 * Runs the style library screen, whose close goes to app.home and not back through the history.
 */
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

export class StyleLibraryCtrl extends ScreenCtrl {
  private readonly navigation = service(NavigationService)

  close() {
    void this.navigation.navigate('app.home')
  }
}

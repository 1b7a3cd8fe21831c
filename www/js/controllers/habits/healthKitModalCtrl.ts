import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** Says what the app does with the phone's health data, before the phone itself asks. */
export class HealthKitModalCtrl extends ModalCtrl {
  agree() {
    void service(PreferencesService).setUserPreference('integrate_with_healthkit', 'true')
    this.modalInstance.close()
  }
}

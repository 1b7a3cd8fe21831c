import { Environment } from '../../clientservices/environmentService.ts'
import { OverlayService } from '../../clientservices/overlayService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { appStore } from '../../platform/appStore.ts'
import { t } from '../../texts.ts'

export class UpdateVersionModalCtrl extends ModalCtrl<{ forceUpdate: boolean }> {
  private readonly environment = service(Environment)
  private readonly overlays = service(OverlayService)
  readonly forceUpdate = this.modalInstance.data.forceUpdate

  /** The window stays open behind the store. */
  update() {
    if (this.environment.isOnline()) appStore.openPage()
    else void this.overlays.showAlert(t('UPDATE_VERSION_OFFLINE_ERROR'))
  }

  closeUpdateVersionModal = () => this.modalInstance.close()
}

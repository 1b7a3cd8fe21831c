/*
 * Offers the way to the store's page for an update and tells the view whether the update is
 * forced.
 */
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { appStore } from '../../platform/appStore.ts'

export class UpdateVersionModalCtrl extends ModalCtrl<{ forceUpdate: boolean }> {
  readonly forceUpdate = this.modalInstance.data.forceUpdate

  /** The window stays open behind the store. */
  update() {
    if (requireNetwork('UPDATE_VERSION_OFFLINE_ERROR')) appStore.openPage()
  }

  /**
   * An arrow function, so `this` holds even when it is passed on alone.
   */
  closeUpdateVersionModal = () => this.modalInstance.close()
}

/*
 * Runs a modal that edits a title: it begins with the data of the modal instance, `save` closes
 * with the title as it then is, and `cancel` dismisses without handing it over. The help modal
 * gets this same controller as its `vm`.
 */
import { OverlayService } from '../../js/clientservices/shell/overlayService.ts'
import { ModalCtrl } from '../../js/foundation/modalCtrl.ts'
import { service } from '../../js/foundation/reactive.ts'
import type { OpenModal } from '../../js/overlays/modalStack.ts'
import HelpSample from './helpSample.vue'

export class EditorSampleCtrl extends ModalCtrl<string, string> {
  private readonly overlays = service(OverlayService)
  readonly steps = Array.from({ length: 12 }, (_, index) => ({ label: `Step ${index + 1}`, text: '' }))
  title = this.modalInstance.data
  /**
   * Kept from `openHelp`, because `closeHelp` must name the modal it closes.
   */
  private help?: OpenModal

  async openHelp() {
    this.help = await this.overlays.modal.open({ modalId: 'HelpSample', template: HelpSample, vm: this })
  }

  async closeHelp() {
    this.help = await this.overlays.modal.close(this.help)
  }

  askForMore() {
    void this.overlays.showAlert('Small steps are the ones that get done.')
  }

  save() {
    this.modalInstance.close(this.title)
  }

  cancel() {
    this.modalInstance.dismiss()
  }
}

import type { Agreement } from '../../clientservices/careTeam/agreement.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'

/** One agreement in full. The outcome is that the member agrees; going back leaves it open. */
export class AgreementModalCtrl extends ModalCtrl<{ agreement: Agreement }> {
  readonly agreement = this.modalInstance.data.agreement

  agree() {
    this.modalInstance.close()
  }

  goBack() {
    this.modalInstance.dismiss()
  }
}

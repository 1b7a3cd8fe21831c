import type { Practitioner } from '../../clientservices/careTeam/careTeam.ts'
import { ConnectionService } from '../../clientservices/careTeam/connectionService.ts'
import type { DetailsHost } from '../../clientservices/careTeam/modals.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** Who a coach is, with the way to their chat. */
export class PractitionerDetailsCtrl extends ModalCtrl<{ practitioner: Practitioner; host: DetailsHost }> {
  private readonly host = this.modalInstance.data.host
  readonly selectedPractitioner = this.modalInstance.data.practitioner

  /** The care team's screen may still be asking for it. */
  get hasChat() {
    return this.selectedPractitioner.id in this.host.groupChatIds
  }

  goToPractitionerPosts() {
    this.host.openChat(this.selectedPractitioner)
    this.modalInstance.close()
  }

  disconnectPractitioner() {
    return service(ConnectionService).disconnectPractitioner(this.selectedPractitioner)
  }

  closePractitionerDetailsModal() {
    this.modalInstance.close()
  }
}

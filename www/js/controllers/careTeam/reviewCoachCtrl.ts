import type { Practitioner } from '../../clientservices/careTeam/careTeam.ts'
import { coachInfoModal } from '../../clientservices/careTeam/modals.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'

/** Says what a coach is for, before the member meets the one who has invited them. */
export class ReviewCoachCtrl extends ModalCtrl<{ coach: Practitioner }> {
  readonly coach = this.modalInstance.data.coach

  goToCoach() {
    void coachInfoModal.show({ coach: this.coach })
    this.closeReviewCoachModal()
  }

  closeReviewCoachModal() {
    this.modalInstance.close()
  }
}

import { shareTarnwickWithPractitioner } from '../../clientservices/careTeam/shareWithPractitioner.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** What the member leaves out is not sent. */
interface PractitionerData {
  type: string
  name?: string
  email?: string
  userName?: string
}

/** The member names a practitioner of their own, to whom the server then writes about the app. */
export class TherapistShareCtrl extends ModalCtrl {
  readonly types = [
    t('THERAPIST'),
    t('PSYCHOLOGIST'),
    t('PSYCHIATRIST'),
    t('COUNSELOR'),
    t('SOCIAL_WORKER'),
    t('DOCTOR'),
    t('COACH'),
    t('OTHER_PERSON'),
  ]
  practitionerData: PractitionerData = { type: t('THERAPIST') }
  sendingEmail = false

  async shareTarnwickInfo() {
    const { type, name, email, userName } = this.practitionerData
    this.sendingEmail = true
    try {
      await shareTarnwickWithPractitioner(type, name, email, userName)
      this.modalInstance.close()
      const confirmMsg = t('SHARED_TARNWICK_FOR_CLINICIANS').replace('XXXPRACTITIONERXXX', type.toLowerCase())
      service(GeneralService).showToast(confirmMsg)
    } catch (error) {
      tellFailure(error, t('SHARE_TARNWICK_ERROR'))
    } finally {
      this.sendingEmail = false
    }
  }

  closeTherapistSharemodal() {
    this.modalInstance.dismiss()
  }
}

import { service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'
import { AuthHttp } from '../core/authHttp.ts'

const therapistShareModal = createModal({
  modalId: 'TherapistShareModal',
  ignoreStatusBar: true,
  load: async () => (await import('../../controllers/careTeam/therapistShare.ts')).therapistShare,
})

/** Lets the member tell a practitioner of their own about the app. */
export function showTherapistShareModal() {
  return therapistShareModal.show()
}

/** The server writes to the practitioner, in the member's name. */
export function shareTarnwickWithPractitioner(
  practitionerType: string,
  practitionerName?: string,
  practitionerEmail?: string,
  userName?: string,
) {
  const data = { practitionerType, practitionerName, practitionerEmail, userName }
  return service(AuthHttp).post('/account/shareTarnwickWithPractitioner', data)
}

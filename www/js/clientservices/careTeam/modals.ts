import { createModal } from '../../overlays/createModal.ts'
import { notAvailable } from '../core/notAvailable.ts'

const load = () => import('../../controllers/careTeam/modals.ts')

/** What an organization asks the member to sign. */
export const agreementsModal = createModal({
  modalId: 'AgreementsModal',
  load: async () => (await load()).agreements,
})

/** One of them in full, above the others. */
export const agreementModal = createModal({
  modalId: 'AgreementModal',
  load: async () => (await load()).agreement,
})

/** For an invite code of a coach or therapist. */
export const connectModal = createModal({
  modalId: 'TherapistConnectModal',
  ignoreStatusBar: true,
  load: async () => (await load()).connect,
})

/** What e-mails and pushes may say about the member's health. */
export const insecureEmailModal = createModal({
  modalId: 'InsecureEmailModal',
  ignoreStatusBar: true,
  load: async () => (await load()).insecureEmail,
})

/** Where the member is and whom to call in an emergency: asked before every session for one. */
export const telehealthForm = createModal({
  modalId: 'TelehealthForm',
  hardwareBackButtonClose: false,
  load: async () => (await import('../../controllers/sessions/modals.ts')).telehealth,
})

/** The coach who would like to look after the member, and the way to say yes. */
export const reviewCoachModal = { open: (): Promise<unknown> => notAvailable() }

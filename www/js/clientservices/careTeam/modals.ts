import { createModal } from '../../overlays/createModal.ts'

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

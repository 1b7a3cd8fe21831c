import { createModal } from '../../overlays/createModal.ts'
import type { Practitioner } from './careTeam.ts'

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

/** What a coach is for: the first word on an invitation. */
export const reviewCoachModal = createModal({
  modalId: 'reviewCoachModal',
  hardwareBackButtonClose: false,
  ignoreStatusBar: true,
  load: async () => (await load()).reviewCoach,
})

/** The coach who would like to look after the member, and the way to say yes. */
export const coachInfoModal = createModal({
  modalId: 'coachInfoModal',
  hardwareBackButtonClose: false,
  load: async () => (await load()).coachInfo,
})

/** The screen over which the details of a coach open. */
export interface DetailsHost {
  /** The member's private chats, by the practitioner's id. */
  groupChatIds: Record<number, number>
  openChat(practitioner: Practitioner): void
}

export const practitionerDetails = createModal({
  modalId: 'PractitionerDetailsModal',
  load: async () => (await load()).practitionerDetails,
})

/** Shows the screens in which the member books a first talk. */
export const coachSelfSchedule = createModal({
  modalId: 'CoachSelfSchedule',
  hardwareBackButtonClose: false,
  ignoreStatusBar: true,
  load: async () => (await load()).coachSelfSchedule,
})

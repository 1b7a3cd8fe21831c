import { service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'
import type { Appointment, Practitioner } from '../careTeam/careTeam.ts'
import { NavigationService } from '../shell/navigationService.ts'

const load = () => import('../../controllers/therapy/modals.ts')

export interface TherapistDetailsOptions {
  /** To be moved or cancelled. */
  appointment?: Appointment
  /** What shows first. */
  tab?: ScheduleTab
  /** How the member wants to pay: `selfPay`, or else by insurance. */
  upgradeMethod?: string
  isCoach?: boolean
}
export type ScheduleTab = 'about-tab' | 'schedule-tab'

/** Shows the steps that lead to a therapist. Only `TherapyService` opens it. */
export const therapyUpgradeModal = createModal({
  modalId: 'TherapyUpgradeModal',
  onBack: () => service(NavigationService).goBack(),
  load: async () => (await load()).therapyUpgrade,
})

/** Nobody may work in the member's state: offers to write once somebody does. */
export const therapyUnavailableModal = createModal({
  modalId: 'TherapyUnavailableModal',
  frame: 'box',
  load: async () => (await load()).therapyUnavailable,
})

/** A therapist or coach, and the times that they have free. */
export const therapistDetailsModal = createModal({
  modalId: 'TherapyScheduleModal',
  load: async () => (await load()).therapistDetails,
})

export interface BookedAppointment {
  practitioner: Practitioner
  /** Moment in ISO form. */
  startTime: string
  /** Leads on from here. */
  close: () => void
}

/** Tells when and with whom. */
export const appointmentSuccessModal = createModal({
  modalId: 'AppointmentSuccessModal',
  load: async () => (await load()).appointmentSuccess,
})

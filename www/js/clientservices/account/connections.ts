import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { OpenModal } from '../../overlays/modalStack.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { ACCOUNT_ROLES, type AccountRole } from './accountUser.ts'
import type { Appointment, Practitioner } from './careTeam.ts'
import { AccountRecords } from './records.ts'

/** Who the member is to the care team, and who the care team is to the member. */
export abstract class AccountConnections extends AccountRecords {
  /** The appointment that is being started. */
  currentAppointment?: Appointment
  /** The form that comes before it. */
  telehealthForm?: OpenModal<unknown>

  hasRole(role: AccountRole) {
    return this.accountUser.user?.roles?.includes(role) ?? false
  }

  isAdmin() {
    return this.hasRole(ACCOUNT_ROLES.ADMIN)
  }

  isPractitioner() {
    return this.hasRole(ACCOUNT_ROLES.PRACTITIONER)
  }

  isCoach() {
    return this.hasRole(ACCOUNT_ROLES.COACH)
  }

  isClinicianScheduler() {
    return this.hasRole(ACCOUNT_ROLES.CLINICIAN_SCHEDULER)
  }

  isBackendCoach() {
    return this.hasRole(ACCOUNT_ROLES.BACKEND_COACH)
  }

  isCoachManager() {
    return this.hasRole(ACCOUNT_ROLES.COACH_MANAGER)
  }

  isAnyCoach() {
    return this.getExactCoachRole() !== undefined
  }

  isAnyClinician() {
    return this.isClinicianScheduler() || this.isPractitioner()
  }

  getExactCoachRole() {
    const { COACH, COACH_MANAGER, BACKEND_COACH } = ACCOUNT_ROLES
    return [COACH, COACH_MANAGER, BACKEND_COACH].find((role) => this.hasRole(role))
  }

  /** Whether the account holds protected health information. */
  isPHI() {
    return this.accountUser.user?.phi ?? false
  }

  hasConnection() {
    return this.practitioners.length > 0
  }

  hasCoach() {
    return this.getCoach() !== undefined
  }

  getCoach() {
    return this.practitioners.find(({ coach }) => coach)
  }

  getCoachConnection(id: number) {
    return this.practitioners.find((practitioner) => practitioner.coach && practitioner.id === id)
  }

  getPendingCoachConnection() {
    return this.connectionContext.invitedPractitioners?.find(({ coach }) => coach)
  }

  protected isLastConnectedPractitionerFromOrg({ organizationId }: Practitioner) {
    return this.practitioners.filter((other) => other.organizationId === organizationId).length === 1
  }

  getPractitionerInvite(inviteCode: string) {
    return this.authHttp.post<Practitioner>(this.address('/account/getPractitionerInvite'), { inviteCode })
  }

  async disconnectPractitioner(practitionerId: number) {
    return (await this.authHttp.post(this.address('/account/disconnect'), { practitionerId })).data
  }

  denyHIPAA(authorizationId: number, userName: string) {
    return this.authHttp.post(this.address('/account/denyHIPAA'), { authorizationId, userName })
  }

  getVideoToken(appointmentId: number) {
    return this.authHttp.get<{ token: string }>(this.address(`/video/token/${appointmentId}`))
  }

  getCurrentAppointment() {
    return this.currentAppointment
  }

  /** True when the server has the member's details: the appointment then begins. */
  async closeTelehealthForm(isDone = false) {
    if (this.telehealthForm) await service(OverlayService).modal.close(this.telehealthForm)
    this.telehealthForm = undefined
    if (isDone) broadcast('event:appointmentDetailsSucceeded')
  }

  private get practitioners() {
    return this.connectionContext.practitioners ?? []
  }
}

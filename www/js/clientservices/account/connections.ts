import { ACCOUNT_ROLES, type AccountRole } from './accountUser.ts'
import { AccountAppointments } from './appointments.ts'
import type { Practitioner } from './careTeam.ts'

/** Who the member is to the care team, and who the care team is to the member. */
export abstract class AccountConnections extends AccountAppointments {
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

  isUserConnected({ id }: Pick<Practitioner, 'id'>) {
    return this.practitioners.some((practitioner) => String(practitioner.id) === String(id))
  }

  /** Answers the practitioner. Error code 1019: they have not invited the member. */
  connectToPractitioner(id: number) {
    return this.authHttp.post<Practitioner>(`/accounts/practitioners/${id}/connect/v1`)
  }

  protected isLastConnectedPractitionerFromOrg({ organizationId }: Practitioner) {
    return this.practitioners.filter((other) => other.organizationId === organizationId).length === 1
  }

  getPractitionerInvite(inviteCode: string) {
    return this.authHttp.post<Practitioner>('/account/getPractitionerInvite', { inviteCode })
  }

  async disconnectPractitioner(practitionerId: number) {
    return (await this.authHttp.post('/account/disconnect', { practitionerId })).data
  }

  denyHIPAA(authorizationId: number, userName: string) {
    return this.authHttp.post('/account/denyHIPAA', { authorizationId, userName })
  }

  private get practitioners() {
    return this.connectionContext.practitioners ?? []
  }
}

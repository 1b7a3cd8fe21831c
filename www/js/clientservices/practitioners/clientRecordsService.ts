/*
 * Reads and changes the record of one client on behalf of a practitioner: habits, goals, homework,
 * care team, documents, agreements and insurance. Each method sends one request and returns its
 * promise, and nothing is kept between calls. The main thing to watch is the id: some paths take
 * the clientId, who the client is as a member, and others the accountId. Both are numbers, so the
 * compiler accepts the wrong one. Methods that take a whole PractitionerClient pick the right id
 * themselves.
 */
import { service, Service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import type { GoalContext } from '../goals/goal.ts'
import type { HabitAndValues } from '../habits/habit.ts'
import type { UserContext } from '../memberSession/userContext.ts'
import type { CareTeamMember, PractitionerClient } from './client.ts'

/** What a practitioner sees and sets of one client. */
export class ClientRecordsService extends Service {
  private readonly authHttp = service(AuthHttp)

  /**
   * Wants the accountId, although the path looks like those below that take a clientId.
   */
  getUser(accountId: number) {
    return this.authHttp.get<PractitionerClient>(`/practitioner/client/${accountId}`)
  }

  getUserContext(clientId: number) {
    return this.authHttp.get<UserContext>('/practitioner/usercontext', { params: { clientId } })
  }

  getUserActivity(clientId: number, startTime?: number, endTime?: number) {
    return this.authHttp.get('/practitioner/useractivity', { params: { clientId, startTime, endTime } })
  }

  getClientHabits({ clientId }: PractitionerClient) {
    return this.authHttp.get<HabitAndValues[]>(`/practitioner/client/${clientId}/habits`)
  }

  getClientGoalContext(clientId: number) {
    return this.authHttp.get<GoalContext>(`/practitioner/client/${clientId}/goalContext`)
  }

  /**
   * The arguments are positional, and the category comes before the activity's id. They are sent
   * by name, so the order matters to callers but not to the request.
   */
  saveHomeworkInternal(
    clientId: number,
    activityCategory: string,
    activityId: number,
    auxiliaryId?: number | null,
    newSubGoal?: unknown,
    reminderDate?: number | string | null,
  ) {
    const homework = { activityId, auxiliaryId, activityCategory, newSubGoal, reminderDate }
    return this.authHttp.put(`/practitioner/client/${clientId}/homework`, homework)
  }

  /** True: the client may not use the communities. */
  disableCommunities(clientId: number, value: boolean) {
    // Both directions use the same path, and the value decides: true bars the client from the
    // communities, false lifts that again.
    const preference = { preference: 'communitiesIneligible', value }
    return this.authHttp.post(`/practitioner/client/${clientId}/disableCommunities`, preference)
  }

  setCoachingReferralStatus(clientId: number, status: string) {
    return this.authHttp.post(`/practitioner/client/${clientId}/coachreferralstatus`, { status })
  }

  /** Where the care team talks about the client, without them. */
  createCareTeamChatGroup(clientId: number) {
    // The number in this path is the client's id, although the path begins with groups.
    return this.authHttp.post(`/groups/${clientId}/internal`)
  }

  getCliniciansByClient(clientId: number) {
    return this.authHttp.get<{ id: number; practitionerId: number; title: string; name: string }[]>(
      `/practitioner/practitioners/${clientId}`,
    )
  }

  /**
   * Picks the accountId from the client, where getCliniciansByClient above takes a clientId.
   */
  assignCliniciansToClient({ accountId }: PractitionerClient, practitionerIds: number[]) {
    return this.authHttp.put(`/practitioner/assign/${accountId}`, { practitionerIds })
  }

  reassignCliniciansToClient({ accountId }: PractitionerClient, requestBody: unknown) {
    return this.authHttp.put(`/practitioner/reassign/${accountId}`, requestBody)
  }

  getPractitionerClientConnection(clientId: number) {
    return this.authHttp.get(`/practitioner/connection/${clientId}`)
  }

  getCareTeamMembers(clientId: number) {
    return this.authHttp.get<CareTeamMember[]>(`/practitioner/careteam/${clientId}`)
  }

  /**
   * Answers the same type as getCareTeamMembers but asks a separate path, so the two lists need
   * not agree.
   */
  getCareTeamMembersAndAssociatedPractitioners(clientId: number) {
    return this.authHttp.get<CareTeamMember[]>(`/practitioner/careteam/all/${clientId}`)
  }

  getClientDocuments(clientId: number, currentPage: number) {
    return this.authHttp.get(`/practitioner/clients/${clientId}/documents`, { params: { currentPage } })
  }

  /**
   * A document is addressed by its own id alone, here and when deleting. The client is needed just
   * for listing and uploading.
   */
  getClientDocument(documentId: number) {
    return this.authHttp.get(`/practitioner/documents/${documentId}`)
  }

  deleteClientDocument(documentId: number) {
    return this.authHttp.delete(`/practitioner/documents/${documentId}`)
  }

  uploadClientDocument(clientId: number, formData: FormData) {
    const path = `/practitioner/clients/${clientId}/documents`
    // The answer is declared as plain text, so it is asked for as text to keep it from being
    // parsed as JSON. The form data is handed on unchanged.
    return this.authHttp.post<string>(path, formData, { responseType: 'text' })
  }

  getClientAgreements(accountId: number, currentPage: number) {
    return this.authHttp.get(`/organizations/agreements/clients/${accountId}`, { params: { currentPage } })
  }

  /**
   * The agreement comes first in the path but second among the arguments.
   */
  getClientAgreementDetails(accountId: number, agreementId: number) {
    return this.authHttp.get(`/organizations/agreements/${agreementId}/clients/${accountId}`)
  }

  getClientJourneyHistory(accountId: number, currentPage: number) {
    return this.authHttp.get(`/practitioner/journeys/${accountId}`, { params: { currentPage } })
  }

  /** Those that a practitioner may assign. */
  getJourneyPaths() {
    return this.authHttp.get('/paths/practitionerPaths')
  }

  getInsuranceDetails(accountId: number) {
    return this.authHttp.get<InsuranceDetails>(`/practitioner/appdata/${accountId}`)
  }
}

/**
 * Any field may be missing or null, so whoever shows the details has to cope with gaps in each of
 * them.
 */
export interface InsuranceDetails {
  carrierName?: string | null
  birthDate?: number | null
  gender?: string | null
  memberId?: string | null
  groupPolicyId?: string | null
}

import { broadcast, on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { LostReplies } from '../core/lostReplies.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { UserContexts } from '../memberSession/userContexts.ts'
import type { ConnectionContext, Organization, Practitioner } from './careTeam.ts'
import { connecting } from './connecting.ts'

/** Who cares for the member, and the organisations behind them. */
export class CareTeamService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly contexts = service(UserContexts)
  private readonly replies = service(LostReplies)

  connectionContext: ConnectionContext = this.stored('connectionContext', () => ({}))
  /** With them the member leaves an organization, and is then to be signed out. */
  leaving: number[] = this.stored('leaving', () => [], 'leavingPractitioners')
  /** No user context until that request tells whether they are gone. */
  private leftAfter = 0

  protected override readonly contextParts: ContextParts = {
    connectionContext: { form: {}, take: (context) => this.setConnectionContext(context) },
  }

  constructor() {
    super()
    on('event:userContextInitialized', () => this.signOutOnceGone())
  }

  setConnectionContext(context?: ConnectionContext) {
    this.connectionContext = context ?? {}
    this.store('connectionContext')
  }

  getConnectionContext() {
    return this.connectionContext
  }

  getContextOrganizations(): Organization[] {
    const organizations = this.practitioners.flatMap(({ organization }) => organization ?? [])
    return [...new Map(organizations.map((organization) => [organization.id, organization])).values()]
  }

  getContextOrganizationById(id: number) {
    return this.getContextOrganizations().find((organization) => organization.id === id)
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

  /** Nobody who looks after the member is a therapist. */
  isLookingForTherapist() {
    return !this.practitioners.some(({ roles }) => roles?.includes('PRACTITIONER'))
  }

  getPendingCoachConnection() {
    return this.connectionContext.invitedPractitioners?.find(({ coach }) => coach)
  }

  isUserConnected({ id }: Pick<Practitioner, 'id'>) {
    return this.practitioners.some((practitioner) => String(practitioner.id) === String(id))
  }

  /** Answers the practitioner. Error code 1019: they have not invited the member. */
  connectToPractitioner(id: number) {
    const request = () => this.authHttp.post<Practitioner>(`/accounts/practitioners/${id}/connect/v1`)
    return connecting<{ data: Practitioner }>(id, request, (data) => ({ data }))
  }

  /** Answers a list, the first of which is the one that the code belongs to: the given one. */
  connectToPractitionerByCode(inviteCode: string, id: number) {
    const request = () =>
      this.authHttp.post<Practitioner[]>('/accounts/practitioners/connect/v1', { inviteCode })
    return connecting<{ data: Practitioner[] }>(id, request, (practitioner) => ({ data: [practitioner] }))
  }

  /** Shows somebody who has just been connected before the next user context does. */
  addPractitioner(practitioner: Practitioner) {
    const { invitedPractitioners = [] } = this.connectionContext
    const isOther = ({ id }: Practitioner) => id !== practitioner.id
    this.setConnectionContext({
      ...this.connectionContext,
      practitioners: [...this.practitioners.filter(isOther), practitioner],
      invitedPractitioners: invitedPractitioners.filter(isOther),
    })
  }

  /** The same for somebody who has just gone. */
  removePractitioner(id: number) {
    this.setPractitioners(this.practitioners.filter((other) => other.id !== id))
  }

  isLastConnectedPractitionerFromOrg({ organizationId }: Practitioner) {
    return this.practitioners.filter((other) => other.organizationId === organizationId).length === 1
  }

  getPractitionerInvite(inviteCode: string) {
    const sets = 'invite code that is looked up'
    return this.authHttp.post<Practitioner>('/account/getPractitionerInvite', { inviteCode }, { sets })
  }

  async disconnectPractitioner(practitionerId: number, leavesOrganization = false) {
    if (leavesOrganization) {
      // Before it goes out: the phone may end the app before the answer, or before the sign-out.
      this.setLeaving([...this.leaving, practitionerId])
      this.leftAfter = Infinity
    }
    try {
      await this.replies.send(`leave ${practitionerId}`, () =>
        this.authHttp.post('/account/disconnect', { practitionerId }),
      )
    } catch (error) {
      this.leftAfter = this.contexts.asked
      throw error
    }
  }

  denyHIPAA(authorizationId: number, userName: string) {
    return this.replies.send(`deny ${authorizationId}`, () =>
      this.authHttp.post('/account/denyHIPAA', { authorizationId, userName }),
    )
  }

  /** Takes the member out of the sponsoring organisation. */
  disconnectInsurer() {
    return this.replies.send('leave the sponsor', () => this.authHttp.post('/account/disconnectSponsor'))
  }

  /** Nobody has answered, or the app ended too soon. */
  private signOutOnceGone() {
    if (!this.leaving.length || this.contexts.inForce <= this.leftAfter) return
    if (this.leaving.every((id) => this.isUserConnected({ id }))) return this.setLeaving([])
    this.leftAfter = Infinity
    broadcast('event:orgDisconnected')
  }

  private setLeaving(practitionerIds: number[]) {
    this.leaving = practitionerIds
    this.store('leaving')
  }

  private setPractitioners(practitioners: Practitioner[]) {
    this.setConnectionContext({ ...this.connectionContext, practitioners })
  }

  private get practitioners() {
    return this.connectionContext.practitioners ?? []
  }
}

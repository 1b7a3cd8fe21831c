/*
 * Lists, searches, invites and disconnects a practitioner's clients, and keeps the last full list
 * in memory. getClients fills cachedClients, which hasConnectedToSelf and createClientGroup then
 * read, so both find nothing until it has answered. The paged and searched lists go through the
 * private list and leave that cache alone. Invitations are set from outside and are read here by
 * hasInvitedOther.
 */
import { service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { UserNotificationService } from '../account/userNotificationService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService } from '../core/memberService.ts'
import type { EditedClient, PractitionerClient } from './client.ts'

/** How a list of clients is sorted and paged. */
export interface ClientListOptions {
  page?: number
  sortAscending?: boolean
  sortField?: string
  query?: string
}

/** Fulfilled, it cancels the request. */
type Canceller = Promise<unknown>

/**
 * Gives the paged lists a first page and a sort field when the caller names none. The direction is
 * passed on as it is, even when undefined.
 */
const sorted = ({ page = 1, sortAscending, sortField = 'assignedClinician', query }: ClientListOptions) => ({
  currentPage: page,
  sortAscending,
  sortField,
  query: query ?? '',
})

/** The people whom a practitioner looks after. Nothing of them is stored on the phone. */
export class ClientsService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly account = service(AccountService)

  cachedClients?: PractitionerClient[] = this.held('cachedClients', () => undefined)
  /** Whoever shows invitations leaves them here. */
  cachedInvites?: { email: string }[] = this.held('cachedInvites', () => undefined)
  /**
   * Numbers the calls of getClients, so that an answer can tell whether a later call has begun.
   */
  private calls = 0

  /** Of several at a time, only the latest is kept. */
  async getClients(options: { practitionerId?: number } = {}) {
    const call = ++this.calls
    // The presence of the key counts, not its value: { practitionerId: undefined } still yields a
    // clinicianId key, while {} yields no parameters.
    const params = 'practitionerId' in options ? { clinicianId: options.practitionerId } : {}
    const clients = await this.authHttp.getList<PractitionerClient>('/practitioner/clients', { params })
    // If call 1 answers after call 2 has begun, 1 is not 2 and the cache is left alone, though the
    // first caller still gets its own list. When the latest call fails, the cache stays as it was.
    if (call === this.calls) this.cachedClients = clients
    return clients
  }

  getCachedClients() {
    return this.cachedClients
  }

  getClientsByOrganization(options: ClientListOptions = {}, canceller?: Canceller) {
    // Has to follow the spread, or the undefined direction from sorted would win. With ?? a
    // direction of false is kept.
    const params = { ...sorted(options), sortAscending: options.sortAscending ?? '' }
    return this.list('/practitioner/allclients', params, canceller)
  }

  getClientsByActiveStatus(
    practitionerId: number,
    options: ClientListOptions & { practitionerIds?: number[] } = {},
    canceller?: Canceller,
  ) {
    const { practitionerIds } = options
    // The two lists belong together by position: STATUS goes with Active, and ACTIVE with true.
    // Add or remove entries in both at once.
    const active = { filterBy: ['STATUS', 'ACTIVE'], filterByValue: ['Active', 'true'], practitionerIds }
    return this.list(`/practitioner/${practitionerId}/clients`, { ...sorted(options), ...active }, canceller)
  }

  getClientsByClinician(queryParams: { clinicianId?: number | undefined; query: string }) {
    return this.authHttp.getList<PractitionerClient>('/practitioner/clients/search', { params: queryParams })
  }

  getClientStatusesCount(practitionerId: number) {
    return this.authHttp.get(`/practitioner/${practitionerId}/clients/status/count`)
  }

  searchClientsList(view: string, query = '', canceller?: Canceller) {
    return this.list('/practitioner/clients-list/search', { view: view.toUpperCase(), query }, canceller)
  }

  /** The practitioner is also a client of their own. */
  hasConnectedToSelf() {
    const { user } = this.account.getAccountUser()
    // Compares the clientId, which is who the client is as a member, and not the id or accountId.
    // Before the clients are loaded the answer is false.
    return !!user && !!this.cachedClients?.some(({ clientId }) => clientId === user.id)
  }

  hasInvitedOther() {
    const { user } = this.account.getAccountUser()
    return !!user && !!this.cachedInvites?.some(({ email }) => email !== user.email)
  }

  /** How much is new in the chat with the client. */
  clientNotificationCount(client?: PractitionerClient) {
    const { groupNotifications = {} } = service(UserNotificationService).getUserNotification()
    const entries = Object.values(groupNotifications) as ({ groupId?: number; actions?: number } | null)[]
    // Adds up the actions of the entries for this chat, so entries with 2 and 3 give 5. Null
    // entries and missing counts add nothing, and without a client the sum is 0.
    return entries
      .filter((entry) => client && entry?.groupId === client.clientGroupId)
      .reduce((sum, entry) => sum + (entry?.actions ?? 0), 0)
  }

  inviteClient(client: EditedClient) {
    return this.authHttp.post<PractitionerClient & { inviteCode: string }>('/practitioner/client', client)
  }

  /**
   * Shares its path with inviteClient. PUT instead of POST makes the difference, and the body
   * alone tells which client is meant.
   */
  updateClient(client: EditedClient) {
    return this.authHttp.put('/practitioner/client', client)
  }

  resendInvite(client: PractitionerClient) {
    return this.authHttp.post('/practitioner/resendInvite', client)
  }

  disconnectClient(clientId: number, practitionerId: number) {
    return this.authHttp.delete(`/practitioner/client/${clientId}`, { params: { practitionerId } })
  }

  /** Cancels what is upcoming for the client. */
  deleteAllForClient(clientId: number) {
    return this.authHttp.post(`/practitioner/cancelupcoming/${clientId}`)
  }

  /** Answers the id of the new chat. */
  async createClientGroup(clientId: number | string) {
    const { data } = await this.authHttp.put<number>(`/practitioner/client/${clientId}/group`)
    // Looks for the record's id, not its clientId. Both sides are made text because the argument
    // may be either, so that '12' finds 12.
    const client = this.cachedClients?.find(({ id }) => String(id) === String(clientId))
    // Changes the cached client in place, so that clientNotificationCount can count the new chat
    // without the list being fetched again. A client who is not cached is passed over, and the
    // caller still gets the id.
    if (client) client.clientGroupId = data
    return data
  }

  private list(url: string, params: Record<string, unknown>, timeout?: Canceller) {
    return this.authHttp.get<unknown>(url, { params: params as Query, ...(timeout && { timeout }) })
  }
}

/**
 * Taken from the second parameter of AuthHttp's get, so it follows that signature when it changes.
 */
type Query = NonNullable<NonNullable<Parameters<AuthHttp['get']>[1]>['params']>

/*
 * Turns the wishes of a care team's lead into requests and hands back the promise of AuthHttp
 * without reading the answer. Reads with parameters go through the private get, which also
 * attaches the canceller of a search, while writes go to authHttp directly. The helpers
 * individuals and sessions pick what similar lists have in common and rename page to currentPage.
 * No answer is kept here, so a caller that has changed something must ask again to see it. The
 * session report goes another way: its address is opened outside.
 */
import { Service, service } from '../../foundation/reactive.ts'
import { browser } from '../../platform/browser.ts'
import type { GroupPost } from '../community/groups.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Http, type RequestConfig } from '../core/http.ts'

type Query = NonNullable<RequestConfig['params']>
type Id = number
/** Its fulfilment stops a search that nobody waits for any more. */
type Canceller = Promise<unknown>

interface ListOptions {
  page?: number
  sortAscending?: boolean
  sortField?: string
}

interface IndividualsOptions extends ListOptions {
  sponsorType?: string
  sponsorIds?: Id[]
  coachIds?: Id[]
  engagement?: string
  lastMessage?: string
}

/**
 * Copies just the four fields that the lists of individuals share. Each caller adds the other
 * filters that its own path is sent, so a new filter in IndividualsOptions reaches no request
 * until it is added there. The page has no default here, unlike in sessions.
 */
const individuals = ({ page, sortAscending, sortField, sponsorType }: IndividualsOptions) => ({
  currentPage: page,
  sortAscending,
  sortField,
  sponsorType,
})

const sessions = ({ page = 1, sortAscending, sortField = 'startTime' }: ListOptions) => ({
  currentPage: page,
  sortAscending,
  sortField,
})

/** The calls for those who lead a care team: whom it looks after, its coaches, its group sessions. */
export class CareTeamStaffService extends Service {
  private readonly authHttp = service(AuthHttp)

  obtainGroupSessionToken(appointmentId: Id) {
    return this.authHttp.get(`/video/token/${appointmentId}`)
  }

  /**
   * The post's creatorId travels as userId and its id as groupPostId.
   */
  markAsRead({ groupId, creatorId, id }: Pick<GroupPost, 'groupId' | 'creatorId' | 'id'>) {
    return this.authHttp.post('/careteam/markasread', { groupId, userId: creatorId, groupPostId: id })
  }

  /**
   * Sends neither engagement nor lastMessage, even when the options hold them.
   */
  getAllIndividuals(options: IndividualsOptions) {
    const { coachIds, sponsorIds } = options
    return this.get('/careteam/allindividuals', {
      allOrganizations: false,
      ...individuals(options),
      coachIds,
      sponsorIds,
    })
  }

  getAssignedIndividuals(options: IndividualsOptions) {
    const { coachIds, sponsorIds, engagement, lastMessage } = options
    return this.get('/careteam/assignedindividuals', {
      ...individuals(options),
      coachIds,
      sponsorIds,
      engagement,
      lastMessage,
    })
  }

  /**
   * Takes one coachId, and does not send the coachIds that the options may also hold. Being
   * disconnected is told by the path, not by a parameter: true asks
   * /careteam/yourindividuals/disconnected.
   */
  getYourIndividuals(options: IndividualsOptions & { disconnected?: boolean; coachId?: Id; query?: string }) {
    const { sponsorIds, engagement, lastMessage, coachId, query = '', disconnected } = options
    return this.get(`/careteam/yourindividuals${disconnected ? '/disconnected' : ''}`, {
      ...individuals(options),
      sponsorIds,
      engagement,
      lastMessage,
      coachId,
      query,
    })
  }

  searchIndividuals(view: string, query: string, canceller?: Canceller) {
    return this.searchIndividualsWithOptions({ view: view.toUpperCase(), query }, canceller)
  }

  /**
   * Sends the options as they are. The view is put in capitals by searchIndividuals, so a direct
   * caller has to write it as the server is to get it.
   */
  searchIndividualsWithOptions(options: Query, canceller?: Canceller) {
    return this.get('/careteam/individuals/search', options, canceller)
  }

  searchCoachesList(view: string, query: string, canceller?: Canceller) {
    const params = { view: view.toUpperCase(), query, role: 'COACH' }
    return this.get('/practitioner/practitioners/search', params, canceller)
  }

  searchCareTeamMembers(query: string, canceller?: Canceller) {
    return this.get('/practitioner/careteam/assigned', { currentPage: 1, query }, canceller)
  }

  searchCoaches(query: string, canceller?: Canceller) {
    return this.get('/careteam/search', { query }, canceller)
  }

  searchSponsors(query: string, canceller?: Canceller) {
    return this.get('/organizations/sponsors/active', { query }, canceller)
  }

  /**
   * The coach comes before the individual in this path and in those for reassigning and
   * unassigning. Both are plain numbers, so the compiler does not notice when they are swapped.
   */
  assignCoachToIndividual(coachId: Id, individualId: Id) {
    return this.authHttp.post(`/careteam/assign/${coachId}/${individualId}`)
  }

  reassignCoachToIndividual(coachId: Id, individualId: Id) {
    return this.authHttp.put(`/careteam/reassign/${coachId}/${individualId}`)
  }

  /**
   * Moves several people to one coach: the coach is in the path and the people are the whole body.
   */
  changeCoachToIndividualsRequest(coachId: Id, people: unknown[]) {
    return this.authHttp.put(`/careteam/reassign/${coachId}`, people)
  }

  unassignCoachToIndividual(coachId: Id, individualId: Id) {
    return this.authHttp.put(`/careteam/unassign/${coachId}/${individualId}`)
  }

  resendWelcomeInviteToIndividual(invite: object) {
    return this.authHttp.post('/careteam/resendWelcome/', invite)
  }

  getCoach(coachId: Id) {
    return this.get(`/careteam/coach/${coachId}`)
  }

  getAllCoaches(params: Query) {
    return this.get('/careteam/coaches', params)
  }

  getAllCoachesDropdown() {
    return this.get('/careteam/coaches')
  }

  getFlaggedAttendees(appointmentId: Id) {
    return this.get(`/practitioner/attendees/${appointmentId}/tagged`)
  }

  flagAttendee(attendeeAccountId: Id) {
    return this.authHttp.put(`/practitioner/attendees/${attendeeAccountId}/tag`)
  }

  /**
   * Here currentPage decides and replaces a page given in the options. A currentPage of 3 becomes
   * page 3 for sessions, which sends it as currentPage 3 again, sorted by startTime unless a
   * sortField is given.
   */
  getGroupSessionAppointments({ currentPage, ...options }: ListOptions & { currentPage?: number }) {
    return this.get('/practitioner/groupsessions', sessions({ ...options, page: currentPage ?? 1 }))
  }

  getGroupSessionsPerCoach({ coachId, ...options }: ListOptions & { coachId: Id }) {
    return this.get(`/practitioner/${coachId}/groupsessions`, sessions(options))
  }

  getAppointmentById(appointmentId: Id) {
    return this.get(`/practitioner/appointments/${appointmentId}`)
  }

  /** 1: a single appointment. Any other: one of a series. */
  getAppointmentByIdSchedulerOnly(appointmentId: Id, searchType: number) {
    // For appointment 7, a searchType of 1 asks /practitioner/telehealth/7 and a 2 asks
    // /practitioner/telehealth/recurring/7.
    return this.get(`/practitioner/telehealth/${searchType === 1 ? '' : 'recurring/'}${appointmentId}`)
  }

  getAppointmentDetails(appointmentId: Id) {
    return this.get(`/practitioner/appointments/${appointmentId}/details`)
  }

  /**
   * Builds its parameters itself instead of using sessions, so no sorting is sent.
   */
  getSessionIdList(options: { page?: number; coachId?: Id; pathDayId?: Id; onlyPublished?: boolean }) {
    const { page = 1, coachId, pathDayId, onlyPublished } = options
    return this.get('/practitioner/sessions-list', { currentPage: page, coachId, pathDayId, onlyPublished })
  }

  getSessionRecordingsList(appointmentId: Id) {
    return this.get(`/practitioner/appointments/${appointmentId}/recordings`)
  }

  getGroupSessionsDetails(appointmentId: Id) {
    return this.get(`/practitioner/${appointmentId}/sessiondata`)
  }

  getClientAppData(clientId: Id) {
    return this.get(`/practitioner/appdata/${clientId}`)
  }

  /**
   * The new state is the last part of the path, as the word true or false, and there is no body.
   */
  setSessionPublish(appointmentId: Id, publish: boolean) {
    return this.authHttp.post(`/practitioner/appointment/${appointmentId}/publish/${publish}`)
  }

  /**
   * The bare number is the body, not an object with a field.
   */
  setSessionStartTime(sessionArchiveId: Id, startTime: number) {
    return this.authHttp.post(`/practitioner/session-archive/${sessionArchiveId}/start-position`, startTime)
  }

  /** A file that the browser fetches. */
  async generateGroupSessionReport({
    coachId,
    ...dates
  }: {
    coachId: Id
    startDate: string
    endDate: string
  }) {
    const { startDate, endDate } = dates
    // URLSearchParams escapes the dates, so that a slash in one becomes %2F and cannot break the
    // address.
    const query = new URLSearchParams({ startDate, endDate })
    // Opening an address needs the full one, which Http builds from the path. The promise is
    // fulfilled once the browser has been asked, so it says nothing about whether the report
    // arrived.
    browser.openOutside(service(Http).addressOf(`/practitioner/${coachId}/report?${query}`))
  }

  getCoachPools({ page = 1 }: { page?: number }) {
    return this.get('/pools', { currentPage: page })
  }

  createCoachPool(pool: object) {
    return this.authHttp.post('/pools', pool)
  }

  updateCoachPool(pool: object) {
    return this.authHttp.put('/pools', pool)
  }

  deleteCoachPool(id: Id) {
    return this.authHttp.delete(`/pools/${id}`)
  }

  getNotificationSettings() {
    return this.get('/engagement/notifications/settings')
  }

  saveNotificationSettings(settings: object) {
    return this.authHttp.put('/engagement/notifications/settings', settings)
  }

  /**
   * The given parameters are spread last, so a currentPage among them replaces the 1.
   */
  getCanceledAppointments(clientId: Id, params: Query = {}) {
    return this.get(`/practitioner/clients/${clientId}/appointments/canceled`, { currentPage: 1, ...params })
  }

  /**
   * The canceller is handed on as the request's timeout. Without one the key is left out
   * altogether, as spreading undefined adds nothing.
   */
  private get(path: string, params: Query = {}, timeout?: Canceller) {
    return this.authHttp.get(path, { params, ...(timeout && { timeout }) })
  }
}

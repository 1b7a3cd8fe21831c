/*
 * Checks the exact request that each listed service call sends. A table pairs an expected request
 * line, and a body where there is one, with a function that makes the call. One shared test body
 * replaces `fetch`, runs that function and compares what was recorded, so the code between the
 * service and `fetch` really runs. Two separate tests at the end cover results that are not
 * requests: a translated name and an address handed to the browser. The services and sample
 * records are created once, while the module loads, and are shared by the cases.
 */
import { afterEach, expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { browser } from '../../platform/browser.ts'
import { setTexts } from '../../texts.ts'
import { shareTarnwickWithPractitioner } from '../careTeam/shareWithPractitioner.ts'
import { Environment } from '../core/environmentService.ts'
import { CareTeamStaffService } from './careTeamStaffService.ts'
import { TokenService } from '../core/tokenService.ts'
import type { PractitionerClient } from './client.ts'
import { ClientAssessmentsService } from './clientAssessmentsService.ts'
import { ClientRecordsService } from './clientRecordsService.ts'
import { ClientsService } from './clientsService.ts'
import { ClientStatusesService } from './clientStatusesService.ts'
import { ConfigurationTypesService } from './configurationTypesService.ts'
import { OrganizationService } from './organizationService.ts'
import { PracticeAccountService } from './practiceAccountService.ts'
import { PracticeAppointmentsService } from './practiceAppointmentsService.ts'

// Puts the real `fetch` back after each test, so that a stub and the list it writes to do not
// reach into the next one.
afterEach(() => vi.unstubAllGlobals())

// Runs while the module loads, ahead of the first case, and no case changes the token afterwards.
service(TokenService).update('secret')
const clients = service(ClientsService)
const records = service(ClientRecordsService)
const appointments = service(PracticeAppointmentsService)
const assessments = service(ClientAssessmentsService)
const practice = service(PracticeAccountService)
const staff = service(CareTeamStaffService)
const statuses = service(ClientStatusesService)
const organization = service(OrganizationService)
const configuration = service(ConfigurationTypesService)

/**
 * Serves as the body for both creating and updating a configuration type. The rows spell out the
 * expected body instead of reusing this constant, so a call that altered the record would be
 * noticed.
 */
const record = { id: 5, name: 'First talk' }
/**
 * Creating an agreement takes a type without `id`, yet this constant is accepted, because
 * TypeScript rejects surplus properties only in fresh object literals. The id is therefore part of
 * the expected body. Deleting uses the same constant but needs just its id, which ends up in the
 * address.
 */
const agreement = { id: 2, name: 'Privacy', description: '', agreementText: '' }
/**
 * The three ids differ on purpose for the comparison: assigning and reassigning clinicians must
 * produce an address ending in 6, the `accountId`, and a mix-up with 5 or 7 would fail. The cast
 * is needed because only these fields are filled in.
 */
const client = { id: 5, accountId: 6, clientId: 7 } as PractitionerClient
/**
 * `as const` keeps 'TELETHERAPY' a literal type, which the appointment type requires, where a
 * plain string would not compile. There is no cancel reason, so cancelling the series expects a
 * bare address. The start of 1000 is the time expected when an instance is cancelled without an
 * `exceptionTime`.
 */
const series = { id: 3, appointmentType: 'TELETHERAPY', startTime: 1000, duration: 50 } as const
/**
 * The date is a real `Date`, which JSON turns into text. The rows that use it therefore spread
 * these fields first and then override `requestDate` with '1970-01-01T00:00:00.000Z'.
 */
const times = { requestDate: new Date(0), repeating: false, intervalDays: 0 }
/**
 * The part of the query that both cases of `getClientsByActiveStatus` have in common. Lists are
 * written by repeating the key, once per element and in order, so the two `filterBy` entries come
 * before the two `filterByValue` entries. It starts at `sortField` because the second case has
 * `sortAscending=false` in front of it.
 */
const active =
  'sortField=assignedClinician&query=&filterBy=STATUS&filterBy=ACTIVE&filterByValue=Active&filterByValue=true'

// Each row holds the request line, which also names the test, a function that makes the call, and
// the expected body. The call is wrapped in a function so that nothing is sent while the table is
// built, before `fetch` is replaced. Lines are compared as text, so the order of parameters and
// their encoding count: 'R&D=x' must arrive as `R%26D%3Dx`. Undefined parameters must be absent,
// while false and empty ones must remain, as in `onlyPublished=false` and `query=`. Leaving out
// the third element means that the request must have no body.
it.each<[string, () => Promise<unknown>, unknown?]>([
  ['GET /practitioner/clients', () => clients.getClients()],
  ['GET /practitioner/clients?clinicianId=4', () => clients.getClients({ practitionerId: 4 })],
  [
    'GET /practitioner/allclients?currentPage=1&sortAscending=&sortField=assignedClinician&query=',
    () => clients.getClientsByOrganization(),
  ],
  [`GET /practitioner/4/clients?currentPage=1&${active}`, () => clients.getClientsByActiveStatus(4)],
  [
    `GET /practitioner/4/clients?currentPage=2&sortAscending=false&${active}&practitionerIds=8&practitionerIds=9`,
    () => clients.getClientsByActiveStatus(4, { page: 2, sortAscending: false, practitionerIds: [8, 9] }),
  ],
  ['GET /practitioner/clients-list/search?view=MINE&query=', () => clients.searchClientsList('mine')],
  ['DELETE /practitioner/client/7?practitionerId=4', () => clients.disconnectClient(7, 4)],
  ['POST /practitioner/cancelupcoming/7', () => clients.deleteAllForClient(7)],
  ['PUT /practitioner/client/5/group', () => clients.createClientGroup(5)],
  ['GET /practitioner/useractivity?clientId=7&startTime=0', () => records.getUserActivity(7, 0)],
  [
    'POST /practitioner/client/7/disableCommunities',
    () => records.disableCommunities(7, true),
    { preference: 'communitiesIneligible', value: true },
  ],
  [
    'PUT /practitioner/client/7/homework',
    () => records.saveHomeworkInternal(7, 'GOALS', 1),
    { activityId: 1, activityCategory: 'GOALS' },
  ],
  [
    'PUT /practitioner/assign/6',
    () => records.assignCliniciansToClient(client, [8]),
    { practitionerIds: [8] },
  ],
  ['PUT /practitioner/reassign/6', () => records.reassignCliniciansToClient(client, { a: 1 }), { a: 1 }],
  ['GET /organizations/agreements/2/clients/6', () => records.getClientAgreementDetails(6, 2)],

  [
    'GET /practitioner/appointments?endTime=9&clinicianId=4',
    () => appointments.getAppointments(undefined, 9, '4'),
  ],
  [
    'GET /practitioner/appointments?clientId=7&forOrganization=true',
    () => appointments.getAppointmentsForClient(7, undefined, true),
  ],
  [
    'GET /practitioner/4/appointments?startTime=1&endTime=9',
    () => appointments.getCalendarAppointments(1, 9, 4),
  ],
  ['DELETE /practitioner/appointments/3', () => appointments.cancelAppointment(series)],
  [
    'DELETE /practitioner/appointments/3?startTime=1000&cancelReason=CLIENT_NO_SHOW',
    () => appointments.createAppointmentException({ ...series, cancelReason: 'CLIENT_NO_SHOW' }),
  ],
  [
    'PUT /practitioner/appointments/3?exceptionTime=500',
    () => appointments.createAppointmentException({ ...series, exceptionTime: new Date(500) }, true),
    { ...series, exceptionTime: '1970-01-01T00:00:00.500Z' },
  ],

  [
    'POST /assessments/2/request?force=true',
    () => assessments.requestAssessment(6, 2, times, true),
    { accountId: 6, ...times, requestDate: '1970-01-01T00:00:00.000Z' },
  ],
  [
    'PUT /assessments/2/request/9',
    () => assessments.editAssessmentRequest(6, 2, 9, times),
    { accountId: 6, ...times, requestDate: '1970-01-01T00:00:00.000Z' },
  ],
  ['DELETE /assessments/2/request/9', () => assessments.cancelAssessmentRequest(2, 9)],
  ['GET /assessments/2/request/9/report.pdf', () => assessments.downloadPDF(2, 9)],

  ['POST /practitioner/setBaaSigned', () => practice.baaSigned()],
  ['GET /practitioner/presignURL?type=PHOTO', () => practice.presignURL('PHOTO')],
  ['GET /practitioner/practitioners?currentPage=1&sortBy=name', () => practice.getAllClinicians()],
  [
    'GET /practitioner/practitioners/search?view=ALL&query=&role=PRACTITIONER',
    () => practice.searchPractitionerList('all'),
  ],
  ['GET /practitioner/log?currentPage=1&clientId=7', () => practice.getActivityLog({ clientId: 7 })],

  [
    'POST /practitioner/program-type',
    () => configuration.createConfigurationType('program-type', record),
    { id: 5, name: 'First talk' },
  ],
  [
    'PUT /practitioner/program-type',
    () => configuration.updateConfigurationType('program-type', record),
    { id: 5, name: 'First talk' },
  ],
  [
    'GET /practitioner/program-type?currentPage=2',
    () => configuration.getConfigurationTypes('program-type', { page: 2 }),
  ],
  ['DELETE /practitioner/program-type/5', () => configuration.deleteConfigurationType('program-type', 5)],
  ['GET /practitioner/program-type/5', () => configuration.getConfigurationTypeById('program-type', 5)],
  ['PUT /practitioner/program-type/reorder', () => configuration.reorderProgramTypes('program-type', []), []],
  ['GET /practitioner/program-type/default', () => configuration.getDefaultAppointmentSchedulingType()],
  [
    'GET /practitioner/program-types/care-paths/4/details',
    () => configuration.getProgramTypeDetailsByCarePath(4),
  ],
  [
    'POST /practitioner/clients/8/program-types/details/9',
    () => configuration.saveProgramTypeDetailsForClient(8, 9),
  ],
  [
    'DELETE /practitioner/clients/8/program-types/details/',
    () => configuration.removeProgramTypeDetailsForClient(8),
  ],
  ['GET /organizations/agreements', () => organization.getAgreements()],
  ['POST /organizations/agreements', () => organization.createAgreement(agreement), agreement],
  [
    'PUT /organizations/agreements?newVersion=true',
    () => organization.updateAgreement({ ...agreement, newVersion: true }),
    { ...agreement, newVersion: true },
  ],
  ['DELETE /organizations/agreements/2', () => organization.deleteAgreement(agreement)],
  ['GET /organizations/statuses?currentPage=3', () => statuses.getClientStatuses({ page: 3 })],
  ['POST /organizations/statuses', () => statuses.createClientStatus({ id: 1 }), { id: 1 }],
  ['PUT /organizations/statuses', () => statuses.updateClientStatus({ id: 1 }), { id: 1 }],
  ['GET /organizations/statuses/colors', () => statuses.getUsedStatusColors()],
  ['POST /practitioner/clients/8/status', () => statuses.setClientStatus(8, { id: 1 }), { id: 1 }],
  ['DELETE /organizations/statuses/1', () => statuses.removeClientStatus({ id: 1 })],
  [
    'PUT /organizations/statuses/1/reassign/2',
    () => statuses.reassignClientStatus({ previousClientStatusId: 1, statusId: 2 }),
  ],
  [
    'POST /careteam/markasread',
    () => staff.markAsRead({ groupId: 7, creatorId: 12, id: 345 }),
    { groupId: 7, userId: 12, groupPostId: 345 },
  ],
  ['GET /video/token/4', () => staff.obtainGroupSessionToken(4)],
  [
    'GET /careteam/allindividuals?allOrganizations=false&currentPage=2&sortField=name&coachIds=3&coachIds=4',
    () => staff.getAllIndividuals({ page: 2, sortField: 'name', coachIds: [3, 4] }),
  ],
  [
    'GET /careteam/assignedindividuals?sortAscending=true&sponsorIds=5&engagement=LOW&lastMessage=WEEK',
    () =>
      staff.getAssignedIndividuals({
        sortAscending: true,
        sponsorIds: [5],
        engagement: 'LOW',
        lastMessage: 'WEEK',
      }),
  ],
  [
    'GET /careteam/yourindividuals?currentPage=1&coachId=3&query=',
    () => staff.getYourIndividuals({ page: 1, coachId: 3 }),
  ],
  [
    'GET /careteam/yourindividuals/disconnected?query=Ro',
    () => staff.getYourIndividuals({ disconnected: true, query: 'Ro' }),
  ],
  [
    'GET /careteam/individuals/search?view=ALL&query=R%26D%3Dx',
    () => staff.searchIndividuals('all', 'R&D=x'),
  ],
  [
    'GET /careteam/individuals/search?query=Ro&page=2',
    () => staff.searchIndividualsWithOptions({ query: 'Ro', page: 2 }),
  ],
  [
    'GET /practitioner/practitioners/search?view=OWN&query=Noa&role=COACH',
    () => staff.searchCoachesList('own', 'Noa'),
  ],
  ['GET /practitioner/careteam/assigned?currentPage=1&query=Noa', () => staff.searchCareTeamMembers('Noa')],
  ['GET /careteam/search?query=Noa', () => staff.searchCoaches('Noa')],
  ['GET /organizations/sponsors/active?query=Harbour', () => staff.searchSponsors('Harbour')],
  ['POST /careteam/assign/3/8', () => staff.assignCoachToIndividual(3, 8)],
  ['PUT /careteam/reassign/3/8', () => staff.reassignCoachToIndividual(3, 8)],
  ['PUT /careteam/reassign/3', () => staff.changeCoachToIndividualsRequest(3, [8]), [8]],
  ['PUT /careteam/unassign/3/8', () => staff.unassignCoachToIndividual(3, 8)],
  ['POST /careteam/resendWelcome/', () => staff.resendWelcomeInviteToIndividual({ id: 8 }), { id: 8 }],
  ['GET /careteam/coach/3', () => staff.getCoach(3)],
  ['GET /careteam/coaches?page=2', () => staff.getAllCoaches({ page: 2 })],
  ['GET /careteam/coaches', () => staff.getAllCoachesDropdown()],
  ['GET /practitioner/attendees/4/tagged', () => staff.getFlaggedAttendees(4)],
  ['PUT /practitioner/attendees/8/tag', () => staff.flagAttendee(8)],
  [
    'GET /practitioner/groupsessions?currentPage=2&sortField=startTime',
    () => staff.getGroupSessionAppointments({ currentPage: 2 }),
  ],
  [
    'GET /practitioner/3/groupsessions?currentPage=1&sortField=name',
    () => staff.getGroupSessionsPerCoach({ coachId: 3, sortField: 'name' }),
  ],
  ['GET /practitioner/appointments/4', () => staff.getAppointmentById(4)],
  ['GET /practitioner/telehealth/4', () => staff.getAppointmentByIdSchedulerOnly(4, 1)],
  ['GET /practitioner/telehealth/recurring/4', () => staff.getAppointmentByIdSchedulerOnly(4, 2)],
  ['GET /practitioner/appointments/4/details', () => staff.getAppointmentDetails(4)],
  ['GET /practitioner/sessions-list?currentPage=1', () => staff.getSessionIdList({})],
  [
    'GET /practitioner/sessions-list?currentPage=2&onlyPublished=false',
    () => staff.getSessionIdList({ page: 2, onlyPublished: false }),
  ],
  ['GET /practitioner/appointments/4/recordings', () => staff.getSessionRecordingsList(4)],
  ['GET /practitioner/4/sessiondata', () => staff.getGroupSessionsDetails(4)],
  ['GET /practitioner/appdata/8', () => staff.getClientAppData(8)],
  ['POST /practitioner/appointment/4/publish/true', () => staff.setSessionPublish(4, true)],
  ['POST /practitioner/session-archive/6/start-position', () => staff.setSessionStartTime(6, 90), 90],
  ['GET /pools?currentPage=1', () => staff.getCoachPools({})],
  ['POST /pools', () => staff.createCoachPool({ id: 1 }), { id: 1 }],
  ['PUT /pools', () => staff.updateCoachPool({ id: 1 }), { id: 1 }],
  ['DELETE /pools/1', () => staff.deleteCoachPool(1)],
  ['GET /engagement/notifications/settings', () => staff.getNotificationSettings()],
  [
    'PUT /engagement/notifications/settings',
    () => staff.saveNotificationSettings({ daily: true }),
    { daily: true },
  ],
  ['GET /practitioner/clients/8/appointments/canceled?currentPage=1', () => staff.getCanceledAppointments(8)],
  [
    'GET /practitioner/clients/8/appointments/canceled?currentPage=3',
    () => staff.getCanceledAppointments(8, { currentPage: 3 }),
  ],

  [
    'POST /account/shareTarnwickWithPractitioner',
    () => shareTarnwickWithPractitioner('Coach', undefined, 'noa@example.com'),
    { practitionerType: 'Coach', practitionerEmail: 'noa@example.com' },
  ],
])('sends %s', async (line, send, body) => {
  // A new list for each case. It collects every request instead of keeping the last, so a call
  // that sends two, or none, fails the comparison.
  const sent: unknown[] = []
  // Stands in for the network and reads only the method and the body. It relies on the address
  // arriving as a string and on the options being present as the second argument.
  vi.stubGlobal('fetch', (address: string, { method, body: text }: RequestInit) => {
    // Removes the server's address, so the rows hold paths only and do not depend on the
    // configured environment. If the address does not contain it, `replace` changes nothing and
    // the full address is compared.
    const path = address.replace(service(Environment).serverURL, '')
    // The body is parsed so that the order of its keys does not matter, and so that a bare value
    // works too: the text '90' becomes the number 90. A missing body is passed on as undefined,
    // since `JSON.parse` would throw on it.
    sent.push([`${method} ${path}`, text === undefined ? undefined : JSON.parse(text as string)])
    // Builds a new response for each request, because the body of a `Response` can be read only
    // once. An empty list with status 200 is enough, as the result of the call is not looked at.
    return Promise.resolve(Response.json([]))
  })
  // Waiting matters because the request may be sent only after some asynchronous steps. A rejected
  // call fails the case here, before the comparison.
  await send()
  // The outer list has one element, which demands exactly one request. `toEqual` ignores
  // properties that are undefined, which suits bodies that have been through JSON, where such
  // properties vanish.
  expect(sent).toEqual([[line, body]])
})

it('names the kinds of organisations that it knows', () => {
  // Must come before the names are asked for, since the lookup calls `t` each time it runs.
  setTexts({ ORGANIZATION_TYPE_INS: 'Insurer' })
  const name = (kind: string) => organization.orgTypeAbbreviationToName(kind)
  // 'toString' exists on every plain object, so looking it up directly in `ORGANIZATION_TYPES`
  // would find an inherited function. The service looks in a `Map` built from the object's own
  // entries, and so an unknown kind gives undefined.
  expect([name('ins'), name('toString')]).toEqual(['Insurer', undefined])
})

it('hands the report of a coach’s group sessions to the browser', async () => {
  // Replaces the method with one that returns nothing, so the test opens no page and can inspect
  // the address it was given.
  const open = vi.spyOn(browser, 'openOutside').mockReturnValue()
  await staff.generateGroupSessionReport({ coachId: 3, startDate: '2027-01-01', endDate: '2027-01-31' })
  // The pattern is anchored only at its end, which leaves the server's address open but fixes the
  // path, the order of the two dates and the absence of further parameters.
  expect(open).toHaveBeenCalledWith(
    expect.stringMatching(/\/practitioner\/3\/report\?startDate=2027-01-01&endDate=2027-01-31$/),
  )
})

import { expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { browser } from '../../platform/browser.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { setTexts } from '../../texts.ts'
import { TherapistSearchService } from '../therapy/therapistSearchService.ts'
import { TherapyProductService } from '../therapy/therapyProductService.ts'
import { CareTeamStaffService } from '../practitioners/careTeamStaffService.ts'
import { ClientStatusesService } from '../practitioners/clientStatusesService.ts'
import { ConfigurationTypesService } from '../practitioners/configurationTypesService.ts'
import { OrganizationService } from '../practitioners/organizationService.ts'
import { ProgramTypeConfigurationService } from './programTypeConfigurationService.ts'

const record = { id: 5, name: 'First talk' }
const wishes = { location: { state: 'OR' }, genders: [], languages: [3] }

const programs = () => service(ProgramTypeConfigurationService)
const configuration = () => service(ConfigurationTypesService)
const statuses = () => service(ClientStatusesService)
const products = () => service(TherapyProductService)
const staff = () => service(CareTeamStaffService)
const search = () => service(TherapistSearchService)

const requests: [() => Promise<unknown>, ...sent: string[]][] = [
  [
    () => programs().getDefaultOrgProgramType(7, true),
    'GET /organizations/7/default-program?productType=COACHING',
  ],
  [() => programs().getDefaultOrgProgramType(7), 'GET /organizations/7/default-program?productType=THERAPY'],
  [() => programs().getUserProgramTypeByOrg(7), 'GET /organizations/7/user-program-type'],
  [
    () => configuration().createConfigurationType('program-type', record),
    'POST /practitioner/program-type {"id":5,"name":"First talk"}',
  ],
  [
    () => configuration().updateConfigurationType('program-type', record),
    'PUT /practitioner/program-type {"id":5,"name":"First talk"}',
  ],
  [
    () => configuration().getConfigurationTypes('program-type', { page: 2 }),
    'GET /practitioner/program-type?currentPage=2',
  ],
  [() => configuration().deleteConfigurationType('program-type', 5), 'DELETE /practitioner/program-type/5'],
  [() => configuration().getConfigurationTypeById('program-type', 5), 'GET /practitioner/program-type/5'],
  [
    () => configuration().reorderProgramTypes('program-type', []),
    'PUT /practitioner/program-type/reorder []',
  ],
  [() => configuration().getDefaultAppointmentSchedulingType(), 'GET /practitioner/program-type/default'],
  [
    () => configuration().getProgramTypeDetailsByCarePath(4),
    'GET /practitioner/program-types/care-paths/4/details',
  ],
  [
    () => configuration().saveProgramTypeDetailsForClient(8, 9),
    'POST /practitioner/clients/8/program-types/details/9',
  ],
  [
    () => configuration().removeProgramTypeDetailsForClient(8),
    'DELETE /practitioner/clients/8/program-types/details/',
  ],
  [() => statuses().getClientStatuses({ page: 3 }), 'GET /organizations/statuses?currentPage=3'],
  [() => statuses().createClientStatus({ id: 1 }), 'POST /organizations/statuses {"id":1}'],
  [() => statuses().updateClientStatus({ id: 1 }), 'PUT /organizations/statuses {"id":1}'],
  [() => statuses().getUsedStatusColors(), 'GET /organizations/statuses/colors'],
  [() => statuses().setClientStatus(8, { id: 1 }), 'POST /practitioner/clients/8/status {"id":1}'],
  [() => statuses().removeClientStatus({ id: 1 }), 'DELETE /organizations/statuses/1'],
  [
    () => statuses().reassignClientStatus({ previousClientStatusId: 1, statusId: 2 }),
    'PUT /organizations/statuses/1/reassign/2',
  ],
  [
    () => products().getClinicianAppointmentOpenSlots(6, null, undefined, null),
    'GET /account/clinicians/open-slots/v2?practitionerId=6',
  ],
  [() => search().getTherapistCountForState('OR'), 'GET /account/clinicianCount?state=OR'],
  [() => search().contactMe('OR'), 'POST /account/contactRequest?state=OR'],
  [() => search().getClinicianPreferences('OR'), 'GET /support/therapistOptions?state=OR'],
  [
    () => search().getClinicians(wishes, 0),
    'POST /account/clinicians?currentPage=1 {"location":{"state":"OR"},"genders":[],"languages":[3]}',
  ],
  [
    () => search().saveClinicianPreferences(wishes),
    'POST /account/preference {"preference":"clinician_location","value":"{\\"state\\":\\"OR\\"}"}',
    'POST /account/clearPreference {"preference":"clinician_genders"}',
    'POST /account/preference {"preference":"clinician_languages","value":"[3]"}',
    'POST /account/clearPreference {"preference":"clinician_specialties"}',
  ],
  [
    () => staff().markAsRead({ groupId: 7, creatorId: 12, id: 345 }),
    'POST /careteam/markasread {"groupId":7,"userId":12,"groupPostId":345}',
  ],
  [() => staff().obtainGroupSessionToken(4), 'GET /video/token/4'],
  [
    () => staff().getAllIndividuals({ page: 2, sortField: 'name', coachIds: [3, 4] }),
    'GET /careteam/allindividuals?allOrganizations=false&currentPage=2&sortField=name&coachIds=3&coachIds=4',
  ],
  [
    () =>
      staff().getAssignedIndividuals({
        sortAscending: true,
        sponsorIds: [5],
        engagement: 'LOW',
        lastMessage: 'WEEK',
      }),
    'GET /careteam/assignedindividuals?sortAscending=true&sponsorIds=5&engagement=LOW&lastMessage=WEEK',
  ],
  [
    () => staff().getYourIndividuals({ page: 1, coachId: 3 }),
    'GET /careteam/yourindividuals?currentPage=1&coachId=3&query=',
  ],
  [
    () => staff().getYourIndividuals({ disconnected: true, query: 'Ro' }),
    'GET /careteam/yourindividuals/disconnected?query=Ro',
  ],
  [
    () => staff().searchIndividuals('all', 'R&D=x'),
    'GET /careteam/individuals/search?view=ALL&query=R%26D%3Dx',
  ],
  [
    () => staff().searchIndividualsWithOptions({ query: 'Ro', page: 2 }),
    'GET /careteam/individuals/search?query=Ro&page=2',
  ],
  [
    () => staff().searchCoachesList('own', 'Noa'),
    'GET /practitioner/practitioners/search?view=OWN&query=Noa&role=COACH',
  ],
  [() => staff().searchCareTeamMembers('Noa'), 'GET /practitioner/careteam/assigned?currentPage=1&query=Noa'],
  [() => staff().searchCoaches('Noa'), 'GET /careteam/search?query=Noa'],
  [() => staff().searchSponsors('Harbour'), 'GET /organizations/sponsors/active?query=Harbour'],
  [() => staff().assignCoachToIndividual(3, 8), 'POST /careteam/assign/3/8'],
  [() => staff().reassignCoachToIndividual(3, 8), 'PUT /careteam/reassign/3/8'],
  [() => staff().changeCoachToIndividualsRequest(3, [8]), 'PUT /careteam/reassign/3 [8]'],
  [() => staff().unassignCoachToIndividual(3, 8), 'PUT /careteam/unassign/3/8'],
  [() => staff().resendWelcomeInviteToIndividual({ id: 8 }), 'POST /careteam/resendWelcome/ {"id":8}'],
  [() => staff().getCoach(3), 'GET /careteam/coach/3'],
  [() => staff().getAllCoaches({ page: 2 }), 'GET /careteam/coaches?page=2'],
  [() => staff().getAllCoachesDropdown(), 'GET /careteam/coaches'],
  [() => staff().getFlaggedAttendees(4), 'GET /practitioner/attendees/4/tagged'],
  [() => staff().flagAttendee(8), 'PUT /practitioner/attendees/8/tag'],
  [
    () => staff().getGroupSessionAppointments({ currentPage: 2 }),
    'GET /practitioner/groupsessions?currentPage=2&sortField=startTime',
  ],
  [
    () => staff().getGroupSessionsPerCoach({ coachId: 3, sortField: 'name' }),
    'GET /practitioner/3/groupsessions?currentPage=1&sortField=name',
  ],
  [() => staff().getAppointmentById(4), 'GET /practitioner/appointments/4'],
  [() => staff().getAppointmentByIdSchedulerOnly(4, 1), 'GET /practitioner/telehealth/4'],
  [() => staff().getAppointmentByIdSchedulerOnly(4, 2), 'GET /practitioner/telehealth/recurring/4'],
  [() => staff().getAppointmentDetails(4), 'GET /practitioner/appointments/4/details'],
  [() => staff().getSessionIdList({}), 'GET /practitioner/sessions-list?currentPage=1'],
  [
    () => staff().getSessionIdList({ page: 2, onlyPublished: false }),
    'GET /practitioner/sessions-list?currentPage=2&onlyPublished=false',
  ],
  [() => staff().getSessionRecordingsList(4), 'GET /practitioner/appointments/4/recordings'],
  [() => staff().getGroupSessionsDetails(4), 'GET /practitioner/4/sessiondata'],
  [() => staff().getClientAppData(8), 'GET /practitioner/appdata/8'],
  [() => staff().setSessionPublish(4, true), 'POST /practitioner/appointment/4/publish/true'],
  [() => staff().setSessionStartTime(6, 90), 'POST /practitioner/session-archive/6/start-position 90'],
  [() => staff().getCoachPools({}), 'GET /pools?currentPage=1'],
  [() => staff().createCoachPool({ id: 1 }), 'POST /pools {"id":1}'],
  [() => staff().updateCoachPool({ id: 1 }), 'PUT /pools {"id":1}'],
  [() => staff().deleteCoachPool(1), 'DELETE /pools/1'],
  [() => staff().getNotificationSettings(), 'GET /engagement/notifications/settings'],
  [
    () => staff().saveNotificationSettings({ daily: true }),
    'PUT /engagement/notifications/settings {"daily":true}',
  ],
  [
    () => staff().getCanceledAppointments(8),
    'GET /practitioner/clients/8/appointments/canceled?currentPage=1',
  ],
  [
    () => staff().getCanceledAppointments(8, { currentPage: 3 }),
    'GET /practitioner/clients/8/appointments/canceled?currentPage=3',
  ],
]

it('asks the server as it wants to be asked', async () => {
  newPhone()
  await startApp()
  await signIn()
  const sent: string[] = []
  vi.stubGlobal('fetch', async (address: string, { method, body }: RequestInit) => {
    sent.push([method, address.replace(/^.*?\/app/, ''), body].filter(Boolean).join(' '))
    return new Response(null, { status: 204 })
  })
  for (const [call, ...expected] of requests) {
    sent.length = 0
    await call()
    expect(sent).toEqual(expected)
  }
})

it('names the kinds of organisations that it knows', () => {
  setTexts({ ORGANIZATION_TYPE_INS: 'Insurer' })
  const name = (kind: string) => service(OrganizationService).orgTypeAbbreviationToName(kind)
  expect([name('ins'), name('toString')]).toEqual(['Insurer', undefined])
})

it('hands the report of a coach’s group sessions to the browser', async () => {
  newPhone()
  const open = vi.spyOn(browser, 'openOutside').mockReturnValue()
  await staff().generateGroupSessionReport({ coachId: 3, startDate: '2027-01-01', endDate: '2027-01-31' })
  expect(open).toHaveBeenCalledWith(
    expect.stringMatching(/\/practitioner\/3\/report\?startDate=2027-01-01&endDate=2027-01-31$/),
  )
})

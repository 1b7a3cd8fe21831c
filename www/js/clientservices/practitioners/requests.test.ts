import { afterEach, expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { shareTarnwickWithPractitioner } from '../careTeam/shareWithPractitioner.ts'
import { Environment } from '../core/environmentService.ts'
import type { PractitionerClient } from './client.ts'
import { ClientAssessmentsService } from './clientAssessmentsService.ts'
import { ClientRecordsService } from './clientRecordsService.ts'
import { ClientsService } from './clientsService.ts'
import { PracticeAccountService } from './practiceAccountService.ts'
import { PracticeAppointmentsService } from './practiceAppointmentsService.ts'

afterEach(() => vi.unstubAllGlobals())

const clients = service(ClientsService)
const records = service(ClientRecordsService)
const appointments = service(PracticeAppointmentsService)
const assessments = service(ClientAssessmentsService)
const practice = service(PracticeAccountService)

const client = { id: 5, accountId: 6, clientId: 7 } as PractitionerClient
const series = { id: 3, appointmentType: 'TELETHERAPY', startTime: 1000, duration: 50 } as const
const times = { requestDate: new Date(0), repeating: false, intervalDays: 0 }
const active =
  'sortField=assignedClinician&query=&filterBy=STATUS&filterBy=ACTIVE&filterByValue=Active&filterByValue=true'

it.each<[string, () => Promise<unknown>, object?]>([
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
    'POST /account/shareTarnwickWithPractitioner',
    () => shareTarnwickWithPractitioner('Coach', undefined, 'noa@example.com'),
    { practitionerType: 'Coach', practitionerEmail: 'noa@example.com' },
  ],
])('sends %s', async (line, send, body) => {
  const sent: unknown[] = []
  vi.stubGlobal('fetch', (address: string, { method, body: text }: RequestInit) => {
    const path = address.replace(service(Environment).serverURL, '')
    sent.push([`${method} ${path}`, text === undefined ? undefined : JSON.parse(text as string)])
    return Promise.resolve(Response.json([]))
  })
  await send()
  expect(sent).toEqual([[line, body]])
})

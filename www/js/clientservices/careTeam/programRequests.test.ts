import { expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { setTexts } from '../../texts.ts'
import { TherapistSearchService } from '../therapy/therapistSearchService.ts'
import { TherapyProductService } from '../therapy/therapyProductService.ts'
import { ClientStatusesService } from './clientStatusesService.ts'
import { OrganizationService } from './organizationService.ts'
import { ProgramTypeConfigurationService } from './programTypeConfigurationService.ts'

const record = { id: 5, name: 'First talk' }
const wishes = { location: { state: 'OR' }, genders: [], languages: [3] }

const programs = () => service(ProgramTypeConfigurationService)
const statuses = () => service(ClientStatusesService)
const products = () => service(TherapyProductService)
const search = () => service(TherapistSearchService)

const requests: [() => Promise<unknown>, ...sent: string[]][] = [
  [
    () => programs().getDefaultOrgProgramType(7, true),
    'GET /organizations/7/default-program?productType=COACHING',
  ],
  [() => programs().getDefaultOrgProgramType(7), 'GET /organizations/7/default-program?productType=THERAPY'],
  [() => programs().getUserProgramTypeByOrg(7), 'GET /organizations/7/user-program-type'],
  [
    () => programs().createConfigurationType('program-type', record),
    'POST /practitioner/program-type {"id":5,"name":"First talk"}',
  ],
  [
    () => programs().updateConfigurationType('program-type', record),
    'PUT /practitioner/program-type {"id":5,"name":"First talk"}',
  ],
  [
    () => programs().getConfigurationTypes('program-type', { page: 2 }),
    'GET /practitioner/program-type?currentPage=2',
  ],
  [() => programs().deleteConfigurationType('program-type', 5), 'DELETE /practitioner/program-type/5'],
  [() => programs().getConfigurationTypeById('program-type', 5), 'GET /practitioner/program-type/5'],
  [() => programs().reorderProgramTypes('program-type', []), 'PUT /practitioner/program-type/reorder []'],
  [() => programs().getDefaultAppointmentSchedulingType(), 'GET /practitioner/program-type/default'],
  [
    () => programs().getProgramTypeDetailsByCarePath(4),
    'GET /practitioner/program-types/care-paths/4/details',
  ],
  [
    () => programs().saveProgramTypeDetailsForClient(8, 9),
    'POST /practitioner/clients/8/program-types/details/9',
  ],
  [
    () => programs().removeProgramTypeDetailsForClient(8),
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

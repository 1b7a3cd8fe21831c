import { expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { TherapistSearchService } from '../therapy/therapistSearchService.ts'
import { TherapyProductService } from '../therapy/therapyProductService.ts'
import { ProgramTypeConfigurationService } from './programTypeConfigurationService.ts'

const wishes = { location: { state: 'OR' }, genders: [], languages: [3] }

const programs = () => service(ProgramTypeConfigurationService)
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
    () => products().getClinicianAppointmentOpenSlots(6, null, undefined, null),
    'GET /account/clinicians/open-slots/v2?practitionerId=6',
  ],
  [() => search().getTherapistCountForState('OR'), 'GET /account/clinicianCount?state=OR'],
  [() => search().contactMe('OR'), 'POST /account/contactRequest?state=OR'],
  [() => search().searchForSponsorOrgs('Elm'), 'GET /organizations/searcheligibility?query=Elm'],
  [
    () => search().contactInFuture(7, 801),
    'POST /account/contactinfuture {"userId":7,"insuranceCarrierId":801}',
  ],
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

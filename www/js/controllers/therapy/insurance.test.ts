/*
 * Runs the insurance step against a test server, from plan search through draft and saving to
 * refilling from the account. The controllers are driven without their views: tests set form
 * fields, call the methods a view would call, and then look at the form, the alerts, the
 * navigation and the server's account. The last test checks the field rules alone, with a fixed
 * birth date limit.
 */
import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import {
  TherapistSearchService,
  type SponsorOrganization,
} from '../../clientservices/therapy/therapistSearchService.ts'
import { service } from '../../foundation/reactive.ts'
import { switchNetwork } from '../../testing/runningApp.ts'
import { insuranceFieldError, type InsuranceField } from './insuranceFields.ts'
import { TherapyUpgradeInsuranceCtrl } from './therapyUpgradeInsuranceCtrl.ts'

/**
 * One server serves all the tests; beforeEach makes a new member for each, so accounts do not mix.
 */
const server = await startTestServer()
afterAll(server.close)

let member: MadeMember
let told: string[]
let navigate: ReturnType<typeof vi.spyOn>

/**
 * Each call builds a new controller, so a second call within a test acts as reopening the step,
 * with only the draft and the account carried over.
 */
const openStep = (state = 'OR') => {
  const params = { location: { state }, upgradeMethod: 'insurance' }
  return new TherapyUpgradeInsuranceCtrl({ name: 'app.therapy.upgrade.insurance', params, data: {} })
}
type Form = TherapyUpgradeInsuranceCtrl['form']

/**
 * The name must be exactly one that the search returns, or find gives undefined and checkInsurance
 * fails.
 */
async function pick(form: Form, name: string) {
  form.organizationData.insurance = name
  await form.search.searchSponsorOrgs()
  form.checkInsurance(form.search.insurers.find((insurer) => insurer.name === name)!)
}

const typed = { memberId: 'JH-1', groupId: '77', firstName: 'Robin', lastName: 'Vale', phone: '415-555-0123' }
const rest = {
  dateOfBirth: '02/29/1988',
  gender: 'OTHER',
  address: '1 Elm St',
  city: 'Salem',
  postalCode: '97301',
}

// Alerts are gathered in told, the loading overlay just passes its work through, and navigation is
// recorded without leaving the step.
beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  told = []
  const overlays = service(OverlayService)
  vi.spyOn(overlays, 'showAlert').mockImplementation(async (text) => void told.push(text))
  vi.spyOn(overlays.loading, 'showForPromise').mockImplementation((work) => work)
  navigate = vi.spyOn(service(NavigationService), 'navigate').mockResolvedValue(undefined)
})

it('shows what the latest search has found, and nothing once a plan is picked or the search is cleared', async () => {
  const { form } = openStep()
  // Each search waits here for its resolver, so the test decides in which order the replies come.
  const replies: ((found: SponsorOrganization[]) => void)[] = []
  const reply = () => new Promise<SponsorOrganization[]>((resolve) => replies.push(resolve))
  vi.spyOn(service(TherapistSearchService), 'searchForInsurance').mockImplementation(reply)
  const search = (text: string) => {
    form.organizationData.insurance = text
    return form.search.searchSponsorOrgs()
  }
  const [juniper, bluebell] = [
    { id: 1, name: 'Juniper' },
    { id: 2, name: 'Bluebell' },
  ]
  const searches = [search('jun'), search('blue')]
  // The newer search is answered first. The late reply to "jun" must not replace Bluebell.
  replies[1]!([bluebell])
  replies[0]!([juniper])
  await Promise.all(searches)
  expect(form.search.insurers).toEqual([bluebell])

  // The search for "juniper" is still open when a plan is picked, and "xyz" when the search is
  // cleared. Both replies then come too late to show anything.
  searches.push(search('juniper'))
  form.checkInsurance(bluebell)
  searches.push(search('xyz'))
  expect(form.search.isSupported).toBe(false)
  form.search.clearSearch()
  replies[2]!([juniper])
  replies[3]!([])
  await Promise.all(searches)
  expect(form.search).toMatchObject({ insuranceModalState: '', insurers: [], isSearching: false })

  // Two letters are no search: the plan stays, and the field names it again.
  form.checkInsurance(bluebell)
  await search(' ju ')
  expect(form.search.isSupported).toBe(true)
  form.search.leaveSearch()
  expect(form.organizationData.insurance).toBe('Bluebell')
  // The four are jun, blue, juniper and xyz; " ju " has sent none.
  expect(replies).toHaveLength(4)
})

it('saves the plan with what it asks for, and keeps what was typed until then and after', async () => {
  const { form } = openStep()
  // Until the genders are loaded, errorOf treats any gender as unknown and the form cannot be
  // valid.
  await vi.waitUntil(() => 'OTHER' in form.genderOptions)
  await pick(form, 'Juniper Health')
  // autofillForm takes the step's own state where the account has none.
  expect(form.organizationData.state).toBe('OR')
  Object.assign(form.organizationData, typed, rest)
  // Another plan, which has no group numbers: everything else stays.
  await pick(form, 'Open Door Health')
  expect(form.organizationData).toMatchObject(typed)

  // The step is opened anew, as after the end of the app.
  const step = openStep()
  await vi.waitUntil(() => 'OTHER' in step.form.genderOptions)
  // The draft was kept for the same state and its plan name matches, so takeDraft marks the plan
  // as supported without a search.
  expect(step.form.organizationData).toEqual(form.organizationData)
  expect(step.form.search.isSupported).toBe(true)

  // Two tries fail, one offline and one with its replies lost. They leave two alerts and no
  // navigation, and the form can be sent again.
  await switchNetwork(false)
  await step.submitInsuranceForm()
  await switchNetwork(true)
  await server.nextReply('/account/insurance', member, { lost: 'reply', times: 2 })
  await step.submitInsuranceForm()
  expect(told).toHaveLength(2)
  expect(navigate).not.toHaveBeenCalled()
  // Two submits at once, as from a double touch, must lead on only once.
  await Promise.all([step.submitInsuranceForm(), step.submitInsuranceForm()])
  expect(navigate).toHaveBeenCalledExactlyOnceWith('app.therapy.upgrade.preferences', {
    location: { state: 'OR' },
    upgradeMethod: 'insurance',
    insuranceCarrierId: 811,
  })
  const { account } = (await server.contextOf(member.session)).accountUser
  // The phone was typed as 415-555-0123; insuranceInfo strips all but the digits.
  expect(account).toMatchObject({ memberId: 'JH-1', insuranceCarrierId: 811, phone: '4155550123' })
  // Months count from 0 in Date.UTC, so 1 is February and the leap day survives the trip.
  expect(account).toMatchObject({
    birthDate: Date.UTC(1988, 1, 29),
    location: { city: 'Salem', state: 'OR' },
  })
  // The form still holds group number 77, but this plan hides the field and was not yet the
  // account's, so insuranceInfo leaves it out.
  expect(account).not.toHaveProperty('groupPolicyId')

  // Later, the account tells all but the plan, also what has changed since. In another state, that is looked for again.
  const { account: known } = service(AccountService).getAccountUser()
  // Only the account is given Portland. The earlier entries had Salem and group 77, so finding
  // Portland and an empty groupId shows that the account fills the form.
  Object.assign(known!, account, { location: { ...account!.location, city: 'Portland' } })
  const saved = { ...typed, ...rest, groupId: '', state: 'OR', city: 'Portland' }
  expect(openStep().form).toMatchObject({ search: { isSupported: true }, organizationData: saved })
  // The draft belongs to OR, so opening in CA searches by the plan's name again. Once picked, the
  // address still comes from the account, hence state OR in saved.
  const elsewhere = openStep('CA').form
  await vi.waitUntil(() => elsewhere.search.insuranceModalState === 'results')
  elsewhere.checkInsurance(elsewhere.search.insurers[0]!)
  expect(elsewhere.organizationData).toMatchObject(saved)
})

it('fills in what the account knows, and the card numbers only for its own plan', async () => {
  // birthDate 0 is a real date, 01/01/1970, and must not pass for a missing one. The account's WA
  // wins over the step's OR, and the ZIP mask cuts 98101-1234 to 98101.
  const account = {
    ...{ firstName: 'Robin', birthDate: 0, gender: 'FEMALE', phone: '+1 (415) 555-0123' },
    ...{ insuranceCarrierId: 801, memberId: 'A-1', groupPolicyId: 'G-1' },
    location: { state: 'WA', postalCode: '98101-1234' },
  }
  Object.assign(service(AccountService).getAccountUser().account!, account)
  const { form } = openStep()
  await pick(form, 'Bluebell Mutual')
  expect(form.organizationData).toMatchObject({
    ...{
      firstName: 'Robin',
      lastName: '',
      dateOfBirth: '01/01/1970',
      gender: 'FEMALE',
      phone: '415-555-0123',
    },
    ...{ state: 'WA', postalCode: '98101', memberId: '' },
  })
  // A filled field is left alone, so Robina stays though the account says Robin. Juniper Health is
  // the account's plan, carrier 801, so its card numbers are now filled in.
  form.organizationData.firstName = 'Robina'
  await pick(form, 'Juniper Health')
  expect(form.organizationData).toMatchObject({ firstName: 'Robina', memberId: 'A-1', groupId: 'G-1' })
})

// A row without a third entry expects no error. The pairs sit on the limits: 50 characters pass
// and 51 fail; a birth date on the limit's own day passes and the day after fails. 02/30/1980 has
// the right form but is no day of the calendar.
it.each<[InsuranceField, string, string?]>([
  ['memberId', 'a'.repeat(50)],
  ['memberId', 'a'.repeat(51), 'INSURANCE_ERROR_MAXIMUM_CHARACTERS'],
  ['memberId', 'AB-12'],
  ['memberId', 'AB 12', 'INSURANCE_ERROR_MEMBER_ID_FORMAT'],
  ['groupId', '', 'INSURANCE_ERROR_GROUP_ID'],
  ['phone', '415-555', 'PHONE_REQUIRED_ERROR'],
  ['postalCode', '9410', 'INSURANCE_ERROR_ZIP_CODE_PATTERN'],
  ['dateOfBirth', '02/30/1980', 'INVALID_DATE_ERROR'],
  ['dateOfBirth', '01/01/2009'],
  ['dateOfBirth', '01/02/2009', 'INSURANCE_ERROR_BIRTH_DATE_AGE_REQUIREMENT'],
])('judges %s %j', (field, text, key) => {
  // Noon in Boston, 18 years before.
  expect(insuranceFieldError(field, text, new Date('2009-01-01T17:00:00Z'))?.key).toBe(key)
})

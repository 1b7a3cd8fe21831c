/*
 * Runs the practitioner's controllers and services against a real test server, signed in as a
 * practitioner named Ines who has a member in her care. The tests share that server, the session
 * and the host's mocks, so calls counted on the host add up over the file. They cover the client
 * list and search, the mood chart, inviting and changing, copying details as text, and who is let
 * in. Empty replies are staged with server.nextReply; the other data comes from the server itself.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { ClientRecordsService } from '../../clientservices/practitioners/clientRecordsService.ts'
import { ClientsService } from '../../clientservices/practitioners/clientsService.ts'
import { addMoodChartData } from '../../clientservices/practitioners/moodChart.ts'
import { service } from '../../foundation/reactive.ts'
import { clipboard } from '../../platform/clipboard.ts'
import { ClientDetailsCtrl } from './clientDetailsCtrl.ts'
import { ClientFormCtrl } from './clientFormCtrl.ts'
import { ClientsCtrl } from './clientsCtrl.ts'

const server = await startTestServer()
afterAll(() => server.close())

/**
 * Serves as host for both the form and the client details, hence the insurance functions that
 * ClientFormCtrl does not ask for.
 */
const host = {
  openEditClientModal: vi.fn(),
  closeEditClientModal: vi.fn(async () => {}),
  refreshClients: vi.fn(),
  openClientInsuranceModal: vi.fn(),
  closeViewClientInsuranceModal: vi.fn(),
}
const records = () => service(ClientRecordsService)

// The member comes first, with Ines in the care team, so that she has a client once she logs in.
// openApp then starts the app with her session, which the services use in the tests below.
beforeAll(async () => {
  await server.newMember({ careTeam: ['Ines'] })
  const ines = { email: 'ines@example.com', password: 'Quiet-River-7' }
  const { session } = await server.post('/account/login', ines)
  await openApp(server, { session: session! })
})

it('lists, searches and draws clients, and forgets them with the session', async () => {
  const list = new ClientsCtrl()
  // Both refreshes start before either reply is in. The later one, without a clinician, must win,
  // so the flag ends up false.
  await Promise.all([list.refreshClients(undefined, 1), list.refreshClients()])
  expect(list.clients.map(({ status }) => status)).toContain('INVITED')
  expect(list.hasFetchedClientsByClinicianId).toBe(false)

  // The reply for 'Theo' belongs to an overtaken search and must not show, whichever reply arrives
  // first.
  await Promise.all([list.onTypeAheadChange('Theo'), list.onTypeAheadChange('nobody')])
  expect(list.typeAheadClientsData).toEqual([])
  // Trimmed, ' the ' has three characters and is searched; ' th ' has two, which empties the list
  // without a request.
  await list.onTypeAheadChange(' the ')
  expect(list.typeAheadClientsData).toMatchObject([{ account: { firstName: 'Theo' } }])
  await list.onTypeAheadChange(' th ')
  expect(list.typeAheadClientsData).toEqual([])

  expect(service(ClientsService).getCachedClients()).toHaveLength(list.clients.length)
  service(ClientsService).logout()
  expect(service(ClientsService).getCachedClients()).toBeUndefined()
})

it('shows no clients where the server answers nothing for an empty list', async () => {
  const ines = { email: 'ines@example.com' } as MadeMember
  const [list, isLoaded] = [new ClientsCtrl(), vi.fn()]
  await list.onTypeAheadChange('Theo')
  // A 204 carries no body. The search must turn it into an empty list, replacing the hit for
  // 'Theo' that was there before, and the refresh must still call back.
  await server.nextReply('/practitioner/clients/search', ines, { status: 204 })
  await list.onTypeAheadChange('nobody')
  expect(list.typeAheadClientsData).toEqual([])
  await server.nextReply('/practitioner/clients', ines, { status: 204 })
  await list.refreshClients(isLoaded)
  expect(isLoaded).toHaveBeenCalledOnce()
})

it('draws the moods of seven days', () => {
  const midnight = new Date().setHours(0, 0, 0, 0)
  const at = (days: number, valueInt: number) =>
    ({ experiencedAt: midnight + days * 86_400_000, valueInt, habitValueId: 1, recordedAt: 0 }) as const
  // The entries lie at days 2, 0 and -6. The first and the last are eight days apart, too far for
  // one week, so the oldest drops out and the other two are drawn from older to newer.
  const drawn = addMoodChartData([{ moodData: [at(2, 1), at(0, 7), at(-6, 4)] }, {}] as never)
  expect(drawn[0]!.moodChart!.series[0]!.points).toMatchObject([
    { y: 7, color: '#1bc88c' },
    { y: 1, color: '#ff6669' },
  ])
  // A client without mood data passes through without a chart.
  expect(drawn[1]).toEqual({})
})

it('invites and changes clients, and says why not', async () => {
  const form = new ClientFormCtrl(host)
  // Both calls wait for the genders together, yet the modal may open once.
  await Promise.all([form.newClient(), form.newClient()])
  expect(host.openEditClientModal).toHaveBeenCalledOnce()
  // This is the form's own object, so what is assigned to it below is what saveClient reads.
  const { account } = form.editClient!
  // Nothing is sent here, since the birth date is still null even though the form calls itself
  // valid.
  await form.saveClient({ isValid: true })
  expect(form.showClientConfirmationModal).toBe(false)

  // Birth date 0 has to pass as a real date, and the empty id has to leave as null.
  Object.assign(account, { firstName: 'Ada', lastName: 'Lane', birthDate: 0, ntstClientId: '' })
  await form.saveClient({ isValid: true })
  expect(form).toMatchObject({ showClientConfirmationModal: true, clientInviteCode: expect.any(String) })
  expect(account.ntstClientId).toBeNull()
  await form.closeEditClientModal()
  // The invitation alone did not refresh the lists, because the confirmation was still showing;
  // closing it does so once.
  expect(host.refreshClients).toHaveBeenCalledOnce()

  const [ada] = await service(ClientsService).getClientsByClinician({ query: 'Ada' })
  await form.updateClient(Object.assign(ada!, { clientLocation: { country: 'USA', state: 'OR' } }))
  expect(form.isLocationCountryUS).toBe(true)
  form.editClient!.clientLocation.country = 'Canada'
  form.changeClientLocationCountry()
  await form.saveClient({ isValid: true })
  // It is the object handed to updateClient that must carry the new values: the state 'OR' is gone
  // with the move to Canada, and birth date 0 reads 01/01/1970.
  expect(ada).toMatchObject({
    clientLocation: { country: 'Canada', state: null },
    account: { birthDateFormatted: '01/01/1970' },
  })
})

it('takes the details along as text', async () => {
  const copy = vi.spyOn(clipboard, 'copy').mockResolvedValue(true)
  const [theo] = await service(ClientsService).getClientsByClinician({ query: 'Theo' })
  await new ClientDetailsCtrl(host).getClientDetailsAsText(theo)
  // The copied text has one heading, label or value per line, parted by CR LF, so positions in
  // this array follow the order of the details.
  const lines = copy.mock.lastCall![0].split('\r\n')
  expect(lines.slice(0, 3)).toEqual(['Client Details', 'First Name', 'Theo'])
  expect(lines).not.toContain('Emergency Contact')
  expect(lines).toContain('01/01/1970')
  expect(lines.slice(-2)).toEqual(['Policy/Group Number:', '7781'])
})

it('answers practitioners only, and of their own clients only', async () => {
  const { data: clients } = { data: await service(ClientsService).getClients() }
  const { clientId, accountId } = clients.find(({ status }) => status === 'CONNECTED')!
  for (const reply of await Promise.all([
    records().getUserContext(clientId),
    records().getClientGoalContext(clientId),
    records().getCareTeamMembersAndAssociatedPractitioners(clientId),
    records().getClientDocuments(clientId, 1),
    records().getClientAgreements(accountId, 1),
    records().disableCommunities(clientId, true),
    records().saveHomeworkInternal(clientId, 'GOALS', 1),
  ]))
    expect(reply.status).toBeLessThan(300)
  // An id that is not among her clients is answered with 404.
  await expect(records().getUser(4711)).rejects.toMatchObject({ status: 404 })

  // The session of a plain member is valid but has no practitioner's rights, hence 403 and not a
  // list.
  const { session } = await server.newMember()
  expect((await server.get('/practitioner/clients', session)).status).toBe(403)
})

import { afterAll, expect, it } from 'vitest'
import type { PractitionerClient } from '../../www/js/clientservices/practitioners/client.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(() => server.close())

const signIn = async (email: string) =>
  (await server.post('/account/login', { email, password: 'Quiet-River-7' })).session!
const ines = await signIn('ines@example.com')

const careTeam = async (session: string) =>
  (await server.contextOf(session)).connectionContext.practitioners as { id: number; firstName: string }[]
const sessions = async (session: string) =>
  (await server.contextOf(session)).appointmentContext.appointments as { id: number }[]

async function clientOfInes() {
  const member = await server.newMember({
    careTeam: ['Ines'],
    passcode: '4711',
    nickname: 'QuietOtter',
    appointments: [{ with: 'Ines', startsIn: 3 * 24 * 60 }],
  })
  const record = async () =>
    (await server.get(`/practitioner/client/${member.id}`, ines)).body as PractitionerClient
  return { ...member, record }
}

it('shows a therapist what is shared with them, and only while the member is with them', async () => {
  const member = await clientOfInes()
  const look = () => server.get(`/practitioner/usercontext?clientId=${member.id}`, ines)
  const shared = (await look()).body
  expect(shared).toMatchObject({ accountUser: { user: { email: member.email } }, goalContext: {} })
  const kept = /4711|QuietOtter|thoughtContext|supporters|userGroups|otifications"/
  expect(kept.exec(JSON.stringify(shared))).toBe(null)
  expect((await member.record()).account.email).toBe(member.email)

  const practitionerId = (await careTeam(member.session))[0]!.id
  await server.post('/account/disconnect', { practitionerId }, member.session)
  expect((await look()).status).toBe(404)
  expect((await server.get(`/practitioner/client/${member.id}/goalContext`, ines)).status).toBe(404)
  expect(await member.record()).toMatchObject({
    status: 'DISCONNECTED',
    account: { firstName: member.name, email: null, phone: null },
  })
  const assigned = { practitionerIds: [practitionerId] }
  expect((await server.put(`/practitioner/assign/${member.id}`, assigned, ines)).status).toBe(404)
  expect(await careTeam(member.session)).toEqual([])
  expect(await sessions(member.session)).toEqual([])
})

it('leaves it to a therapist who ends the work whether the booked sessions end, too', async () => {
  const member = await clientOfInes()
  await server.delete(`/practitioner/client/${member.id}`, ines)
  expect(await careTeam(member.session)).toEqual([])
  expect(await sessions(member.session)).toHaveLength(1)
  await server.post(`/practitioner/cancelupcoming/${member.id}`, undefined, ines)
  expect(await sessions(member.session)).toEqual([])
})

it('plans sessions with whoever is invited, and with nobody who has left', async () => {
  const member = await clientOfInes()
  const plan = async (accountId: number) => {
    const planned = { startTime: Date.now() + 9e7, duration: 50, appointmentType: 'TELETHERAPY' }
    return (await server.post('/practitioner/appointments', { ...planned, attendees: [{ accountId }] }, ines))
      .status
  }
  const all = (await server.get('/practitioner/clients', ines)).body as PractitionerClient[]
  const invited = all.find(({ status }) => status === 'INVITED')!
  expect(await plan(invited.accountId)).toBeLessThan(300)
  expect(await plan(member.id)).toBeLessThan(300)
  await server.delete(`/practitioner/client/${member.id}`, ines)
  expect(await plan(member.id)).toBe(404)
})

it('shows therapists their own sessions, and not those of a colleague', async () => {
  const [noa, own] = await careTeam(await signIn('robin@example.com'))
  const look = async (id: number) => (await server.get(`/practitioner/${id}/appointments`, ines)).status
  expect([await look(noa!.id), await look(own!.id)]).toEqual([403, 200])
})

it('ends the work with the coaches of an organization that the member leaves', async () => {
  const robin = await signIn('robin@example.com')
  const names = async () => (await careTeam(robin)).map(({ firstName }) => firstName)
  expect(await names()).toEqual(['Noa', 'Ines'])
  await server.post('/account/disconnectSponsor', undefined, robin)
  expect(await names()).toEqual(['Ines'])
})

import { afterAll, expect, it } from 'vitest'
import type { Agreement } from '../../www/js/clientservices/careTeam/agreement.ts'
import type { Practitioner } from '../../www/js/clientservices/careTeam/careTeam.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(() => server.close())

async function therapistWith(inviteCode: string, session: string) {
  const reply = await server.post('/account/getPractitionerInvite', { inviteCode }, session)
  return reply.body as Practitioner
}

const careTeam = async (session: string) =>
  ((await server.contextOf(session)).connectionContext.practitioners as Practitioner[]).map(
    ({ firstName }) => firstName,
  )

it('connects nobody before they have signed everything, and the next of the organization at once', async () => {
  const { session } = await server.newMember()
  const { id: practitionerId } = await therapistWith('samuel', session)
  const byCode = (inviteCode: string) =>
    server.post('/accounts/practitioners/connect/v1', { inviteCode }, session)
  expect((await byCode('SAMUEL')).status).toBe(403)

  const path = `/accounts/agreements?practitionerId=${practitionerId}`
  const pending = (await server.get(path, session)).body as Agreement[]
  const signed = { signature: 'Robin Meadows', practitionerId, organizationId: null }
  const entries = pending.map(({ id }) => {
    return { agreementId: id, ...signed, connect: true, inviteCode: 'SAMUEL' }
  })
  expect((await server.post('/accounts/agreements', entries.slice(1), session)).status).toBe(403)
  expect(await careTeam(session)).toEqual([])
  // The reply to the first may get lost.
  for (let tries = 0; tries < 2; tries++)
    expect((await server.post('/accounts/agreements', entries, session)).status).toBe(204)
  expect(await careTeam(session)).toEqual(['Samuel'])
  expect((await server.get(path, session)).body).toEqual([])

  expect((await byCode('Hannah')).body).toMatchObject([{ firstName: 'Hannah' }])
  expect((await byCode('Hannah')).status).toBe(409)
  expect((await byCode('nobody')).status).toBe(404)
  await server.post('/account/disconnect', { practitionerId }, session)
  expect(await careTeam(session)).toEqual(['Hannah'])
})

it('connects without a code only with whom has invited the member', async () => {
  const { session } = await server.newMember({ invitedBy: 'Marcus', messagesFromCoach: 0 })
  const [marcus] = (await server.contextOf(session)).connectionContext.invitedPractitioners as Practitioner[]
  const ines = await therapistWith('INES', session)
  const connect = (id: number) => server.post(`/accounts/practitioners/${id}/connect/v1`, undefined, session)
  expect(await connect(ines.id)).toMatchObject({ status: 404, body: { code: 1019 } })
  expect((await connect(marcus!.id)).body).toMatchObject({ firstName: 'Marcus' })
  expect(await careTeam(session)).toEqual(['Noa', 'Marcus'])
  expect((await server.contextOf(session)).connectionContext.invitedPractitioners).toEqual([])
})

it('takes a look at the agreements for no signature', async () => {
  const { session } = await server.newMember({ messagesFromCoach: 0, agreementsWait: true })
  const waiting = async () => (await server.get('/accounts/agreements/organizations', session)).body
  const [{ id: organizationId, openedAt }] = await waiting()
  expect(openedAt).toBe(null)
  const all = (await server.get(`/accounts/agreements/organizations/${organizationId}`, session)).body
  const answer = (signature: string) =>
    server.post(
      '/accounts/agreements',
      (all as Agreement[]).map(({ id }) => {
        return { agreementId: id, signature, practitionerId: null, organizationId }
      }),
      session,
    )
  await answer('')
  expect(await waiting()).toMatchObject([{ id: organizationId, openedAt: expect.any(Number) }])
  expect((await answer('  ')).status).toBe(400)
  await answer('Robin Meadows')
  expect(await waiting()).toEqual([])
})

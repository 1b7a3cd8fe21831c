import { afterAll, expect, it, vi } from 'vitest'
import { requestsOf } from '../../../../server/testing/faults.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { once } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { Agreement } from './agreement.ts'
import { AgreementsService } from './agreementsService.ts'
import type { Practitioner } from './careTeam.ts'
import { CareTeamService } from './careTeamService.ts'

const server = await startTestServer()
afterAll(server.close)

it('finds out whether a lost reply has connected the member', async () => {
  const member = await server.newMember({ invitedBy: 'Marcus', careTeam: ['Noa'] })
  await openApp(server, member)
  const careTeam = service(CareTeamService)
  await vi.waitUntil(() => careTeam.getPendingCoachConnection())
  const { id } = careTeam.getPendingCoachConnection()!
  const path = `/accounts/practitioners/${id}/connect/v1`

  await server.nextReply(path, member, { lost: 'request', times: 2 })
  await expect(careTeam.connectToPractitioner(id)).rejects.toMatchObject({ status: undefined })
  await server.nextReply(path, member, { lost: 'reply' })
  const { data } = await careTeam.connectToPractitioner(id)
  expect(data.firstName).toBe('Marcus')
})

it('signs once when the reply gets lost, for a practitioner and for an organization', async () => {
  const member = await server.newMember({ careTeam: ['Noa', 'Ines'], agreementsWait: true })
  await openApp(server, member)
  const agreements = service(AgreementsService)
  const sign = async (practitioner: Practitioner | null, { organizationId }: Practitioner) => {
    const { id = null } = practitioner ?? {}
    const path = `/accounts/agreements${id ? `?practitionerId=${id}` : `/organizations/${organizationId}`}`
    const pending = async () => (await server.get(path, member.session)).body as Agreement[]
    const ids = (await pending()).map((agreement) => agreement.id)
    expect(ids).not.toEqual([])
    await server.nextReply('/accounts/agreements', member, { lost: 'reply' })
    await agreements.saveUserAgreements(ids, 'Robin', id, id ? null : organizationId)
    expect(await pending()).toEqual([])
  }
  const [one, other] = service(CareTeamService).getConnectionContext().practitioners as [
    Practitioner,
    Practitioner,
  ]
  await sign(one, one)
  await sign(null, other)
  const signatures = requestsOf(member.email).filter(
    ({ method, path }) => method === 'POST' && path === '/accounts/agreements',
  )
  expect(signatures).toHaveLength(2)
})

it.each(['reply', 'request'] as const)(
  'signs and connects once when neither that %s nor the next question arrived',
  async (lost) => {
    const member = await server.newMember({ invitedBy: 'Marcus' })
    await openApp(server, member)
    const careTeam = service(CareTeamService)
    const { id } = careTeam.getPendingCoachConnection()!
    const ids = (await service(AgreementsService).getUserPendingAgreements(id))!.map(({ id }) => id)
    const sign = () => service(AgreementsService).saveUserAgreements(ids, 'Robin', id, null, true)
    await server.nextReply('/accounts/agreements', member, { lost })
    await server.nextReply('/accounts/agreements', member, { lost: 'request' })
    const isShown = new Promise<void>((resolve) => once('event:userContextInitialized', resolve))
    await expect(sign()).rejects.toMatchObject({ status: undefined })
    await isShown
    expect(careTeam.isUserConnected({ id })).toBe(lost === 'reply')
    await sign()
    expect(requestsOf(member.email).filter(({ body }) => Array.isArray(body))).toHaveLength(1)
    expect((await server.contextOf(member.session)).connectionContext.practitioners).toMatchObject([{ id }])
  },
)

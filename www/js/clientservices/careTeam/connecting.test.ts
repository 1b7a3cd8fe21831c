import { afterAll, expect, it, vi } from 'vitest'
import { requestsOf } from '../../../../server/testing/faults.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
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
  careTeam.addPractitioner(data)

  // They are connected already: that says nothing about a new signature.
  await server.nextReply('/accounts/agreements', member, { lost: 'request', times: 2 })
  const signing = service(AgreementsService).saveUserAgreements([7101], 'Robin', id, null, true)
  await expect(signing).rejects.toMatchObject({ status: undefined })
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

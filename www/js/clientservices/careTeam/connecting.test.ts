import { afterAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { service } from '../../foundation/reactive.ts'
import { AgreementsService } from './agreementsService.ts'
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
  await server.nextReply('/accounts/agreements', member, { lost: 'request' })
  const signing = service(AgreementsService).saveUserAgreements([7101], 'Robin', id, null, true)
  await expect(signing).rejects.toMatchObject({ status: undefined })
})

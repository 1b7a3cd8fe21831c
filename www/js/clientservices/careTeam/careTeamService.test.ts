import { expect, it, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { newPhone, securely, signIn, startApp } from '../../testing/runningApp.ts'
import type { Practitioner } from './careTeam.ts'
import { CareTeamService } from './careTeamService.ts'

it('does not bring back a coach who has gone when the app starts', async () => {
  newPhone()
  await startApp()
  await signIn()
  const coach = { id: 7, coach: true, organizationId: 1, organization: { id: 1 } } as Practitioner
  service(CareTeamService).setConnectionContext({ practitioners: [coach] })
  await vi.waitUntil(() => securely.get('connectionContext')?.includes('"coach":true'))
  await startApp()
  expect(service(CareTeamService).getCoach()?.id).toBe(7)

  // Without a care team the server leaves the whole part out.
  service(CareTeamService).setConnectionContext(undefined)
  await vi.waitUntil(() => !securely.get('connectionContext')?.includes('"coach":true'))
  await startApp()
  expect(service(CareTeamService).hasCoach()).toBe(false)
})

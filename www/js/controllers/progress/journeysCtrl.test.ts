import { afterAll, expect, it } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { service } from '../../foundation/reactive.ts'
import { JourneysCtrl } from './journeysCtrl.ts'

const server = await startTestServer()
afterAll(server.close)

it('shows what there is to begin with, once a finished journey is no longer known', async () => {
  await openApp(server, await server.newMember())
  const journeys = new JourneysCtrl()
  const { paths } = service(PathService).getPathContext()
  const pathProgress = [{ pathId: 900, pathDayId: 901, pathDayActivityId: 902, updatedAt: 0 }]
  const shown = [paths, []].map((known) => {
    service(PathService).setPathContext({ paths: known, pathProgress })
    journeys.initJourney()
    return journeys.journey?.path.id
  })
  expect(shown).toEqual([paths[0]!.id, undefined])
})

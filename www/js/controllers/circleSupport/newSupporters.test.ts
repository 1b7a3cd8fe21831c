import { afterAll, expect, it } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { newSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { CircleSupportSupporterNameCtrl } from './circleSupportSupporterNameCtrl.ts'

const server = await startTestServer()
afterAll(server.close)

const address = '/account/circleSupport/supporters'

it('never turns somebody in the circle into somebody else, though the reply to adding them got lost', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const circle = service(CircleSupportService)
  const helping = circle.getRoles().slice(0, 1)
  const [jo, lee] = ['Jo', 'Lee'].map((name) => ({ ...newSupporter(name), supporterRoles: helping }))
  service(Drafts).keep('newSupporters', [jo!, lee!])
  await server.nextReply(address, member, { lost: 'reply' })
  await expect(circle.postSupporters([jo!, lee!])).rejects.toThrow()

  const state = { name: 'app.supporter-name', params: {}, data: {} }
  const screen = new CircleSupportSupporterNameCtrl(state)
  expect(screen.supporters).toEqual([lee])
  screen.name(0, 'Mum')
  expect(screen.supporters).toMatchObject([{ name: 'Mum', supporterRoles: [] }])
  await circle.createSupporter({ ...screen.supporters[0]!, supporterRoles: helping })
  await circle.createSupporter(lee!)
  expect(circle.getSupporters().map(({ name }) => name)).toEqual(['Jo', 'Mum', 'Lee'])
  expect(new CircleSupportSupporterNameCtrl(state).supporters).toMatchObject([{ name: '' }])
})

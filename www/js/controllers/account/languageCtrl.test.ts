import { afterAll, expect, it, vi } from 'vitest'
import { requestsOf } from '../../../../server/testing/faults.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { UserContexts } from '../../clientservices/memberSession/userContexts.ts'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { switchNetwork } from '../../testing/runningApp.ts'
import { LanguageCtrl } from './languageCtrl.ts'

const server = await startTestServer()
afterAll(server.close)

it('fetches the texts of the server anew once it knows the language, however late; not after a choice made offline', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const refresh = vi.fn()
  on('event:userContextRefreshRequest', refresh)
  const screen = new LanguageCtrl({ name: 'app.languages', params: {}, data: {} })
  const isSaved = (times: number) =>
    vi.waitUntil(
      () => requestsOf(member.email).filter(({ path }) => path === '/account/preference').length === times,
    )

  await server.nextReply('/account/preference', member, { lost: 'request' })
  const isUpdated = screen.updateLanguage('fr')
  await new Promise((resolve) => setTimeout(resolve, 300))
  expect(refresh).not.toHaveBeenCalled()
  await switchNetwork(false)
  await switchNetwork(true)
  await isUpdated
  await isSaved(1)
  expect([refresh.mock.calls.length, screen.isLanguageUpdated]).toEqual([1, true])
  // One that is still on its way would be asked for again.
  const contexts = service(UserContexts)
  await vi.waitUntil(() => contexts.inForce === contexts.asked)

  await switchNetwork(false)
  await screen.updateLanguage('es')
  await switchNetwork(true)
  await isSaved(2)
  expect([refresh.mock.calls.length, screen.language]).toEqual([1, 'es'])
})

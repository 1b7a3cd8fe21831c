import { afterAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { emailValidationModal } from '../account/modals.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { RouterService } from '../shell/routerService.ts'
import { SocialGates } from './socialGates.ts'

const server = await startTestServer()
afterAll(server.close)

it('opens nothing for whoever has gone on while their e-mail is looked up, but lets out what they have sent', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const opened = [
    vi.spyOn(emailValidationModal, 'show').mockRejectedValue(undefined),
    vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined),
  ]
  const ask = async (reply: { status: number; body?: object }, forWords: boolean) => {
    service(AccountService).holdUser({ emailVerifiedAt: null })
    await server.nextReply('/account/isEmailValidated', member, reply)
    opened.forEach((open) => open.mockClear())
    const screen = vi
      .spyOn(service(RouterService), 'current', 'get')
      .mockReturnValue({ name: 'app.home' } as never)
    const answer = service(SocialGates).hasValidEmail({ forWords })
    screen.mockReturnValue({ name: 'app.tools' } as never)
    return [await answer, ...opened.map(({ mock }) => mock.calls.length)]
  }
  const confirmed = { status: 200, body: { validated: true } }
  const unconfirmed = { status: 200, body: { validated: false } }
  for (const reply of [confirmed, unconfirmed, { status: 500 }])
    expect(await ask(reply, false)).toEqual([false, 0, 0])
  expect(await ask(confirmed, true)).toEqual([true, 0, 0])
  expect(await ask(unconfirmed, true)).toEqual([false, 1, 0])
  expect(await ask({ status: 500 }, true)).toEqual([false, 0, 1])
})

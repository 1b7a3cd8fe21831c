/*
 * Runs the app's own SignInService against a test server and drops a message on the way, to see
 * that changing a password survives it.
 */
import { afterAll, expect, it } from 'vitest'
import { SignInService } from '../../www/js/clientservices/memberSession/signInService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

it.each(['request', 'reply'] as const)(
  'changes a password though the %s gets lost, but not from a wrong one',
  async (lost) => {
    const member = await server.newMember()
    const { email, password } = member
    await openApp(server, member)
    const signIn = service(SignInService)
    await server.nextReply('/account/changePassword', member, { lost })
    // The app must not take a truly wrong password for a change whose reply got lost.
    await expect(signIn.changePassword('mistyped', 'Green-Hills-4')).rejects.toMatchObject({
      data: { message: 'ERROR_CURRENT_PASSWORD_WRONG' },
    })
    await server.nextReply('/account/changePassword', member, { lost })
    // With the reply lost, the server already has the new password and the old one no longer
    // matches, yet the call must succeed.
    await signIn.changePassword(password, 'Green-Hills-4')
    expect((await server.post('/account/login', { email, password: 'Green-Hills-4' })).session).toBeDefined()
  },
)

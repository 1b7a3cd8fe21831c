import { Environment } from '../../www/js/clientservices/core/environmentService.ts'
import { TokenService } from '../../www/js/clientservices/core/tokenService.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { locale } from '../../www/js/platform/locale.ts'
import { lockScreen } from '../../www/js/platform/lockScreen.ts'
import { followUserContext } from '../../www/js/start/afterUserContext.ts'
import { newPhone, startApp, switchNetwork } from '../../www/js/testing/runningApp.ts'
import type { MadeMember } from './newMember.ts'
import type { startTestServer } from './testServer.ts'

type Addresses = Pick<Awaited<ReturnType<typeof startTestServer>>, 'address' | 'contentAddress'>

/** The app's services on a new phone, signed in to a test server: they work together as they do for members. */
export async function openApp(
  { address, contentAddress }: Addresses,
  { session }: Pick<MadeMember, 'session'>,
) {
  newPhone()
  // There is no page whose language could change.
  Object.assign(locale, { language: () => Promise.resolve(undefined) })
  // Otherwise nobody could be connected with a therapist.
  Object.assign(lockScreen, { isSecure: () => Promise.resolve(true) })
  await startApp()
  Object.assign(service(Environment), {
    serverURL: `${address}/app`,
    collectionsAPIURL: `${contentAddress}/v1`,
  })
  await switchNetwork(true)
  service(TokenService).update(session)
  followUserContext()
  await retrieveUserContext()
}

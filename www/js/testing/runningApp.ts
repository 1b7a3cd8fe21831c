import { AccountService } from '../clientservices/account/accountService.ts'
import type { AccountUser, User } from '../clientservices/account/accountUser.ts'
import { PreferencesService } from '../clientservices/account/preferencesService.ts'
import { Environment } from '../clientservices/core/environmentService.ts'
import { StorageService } from '../clientservices/core/storageService.ts'
import { TokenService } from '../clientservices/core/tokenService.ts'
import type { Preference } from '../clientservices/memberSession/userContext.ts'
import { UserContexts } from '../clientservices/memberSession/userContexts.ts'
import { broadcast, forgetListeners } from '../foundation/events.ts'
import { forgetServices, madeServices, service } from '../foundation/reactive.ts'
import { network } from '../platform/network.ts'
import { plainStore } from '../platform/plainStore.ts'
import { secureStores } from '../platform/secureStore.ts'
import { readStore } from '../start/readStore.ts'

/** What the phone's secure store holds, by key. */
export const securely = new Map<string, string>()

let runs = 0

/** Whatever the run before still does, nobody hears of it. */
export function newPhone() {
  forgetListeners()
  securely.clear()
  plainStore.clear()
}

/** The app as it is after its start-up reads, without a page. A second call is a restart on the same phone. */
export async function startApp() {
  await writesAreDone()
  forgetServices()
  forgetListeners()
  const run = ++runs
  const doNow = async <T>(work: () => T) => {
    if (run !== runs) throw new Error('This run of the app has ended')
    return work()
  }
  Object.assign(secureStores, {
    open: async () => ({
      get: (key: string) => doNow(() => securely.get(key)),
      set: (key: string, value: string) => doNow(() => void securely.set(key, value)),
      remove: (key: string) => doNow(() => void securely.delete(key)),
      clear: (isSpared: (key: string) => boolean = () => false) =>
        doNow(() => {
          const kept = [...securely].filter(([key]) => isSpared(key))
          securely.clear()
          for (const [key, value] of kept) securely.set(key, value)
        }),
    }),
  })
  await readStore()
  return service(AccountService)
}

/** Those that the run before has begun: on a busy machine they take a while. */
async function writesAreDone() {
  const storage = madeServices().find((made) => made instanceof StorageService)
  if (storage?.isInitComplete())
    await Promise.allSettled(['records', 'offlineRecords'].map((key) => storage.getItemAsync(key)))
}

export function signIn(user: Partial<User> = {}, preferences: Preference[] = []) {
  service(TokenService).update('secret')
  return handOutContext(user, preferences)
}

/** Gives the account its part of a user context. */
export async function handOutContext(user: Partial<User> = {}, preferences: Preference[] = []) {
  const account = service(AccountService)
  const { id = 1001 } = user
  const accountUser: AccountUser = { userId: id, user: { id, twoFactor: 'sms', ...user } as User }
  service(UserContexts).putInForce({ accountUser, userPreferences: preferences })
  const mayStay = await account.setAccountUser(accountUser)
  service(PreferencesService).setUserPreferences(preferences)
  broadcast('event:userContextInitialized', { creatingAccount: false })
  return mayStay
}

export async function switchNetwork(isOn: boolean) {
  Object.assign(network, { connectionType: () => Promise.resolve(isOn ? 'wifi' : 'none') })
  await service(Environment).checkOnlineStatus()
}

import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { OfflineQueues } from '../core/offlineQueues.ts'
import { storedRecord } from '../core/storedRecord.ts'
import type { AccountUser } from './accountUser.ts'
import type { ConnectionContext } from './careTeam.ts'
import { AccountOccasions } from './occasions.ts'
import { plainKeysOfMember } from './storedKeys.ts'
import type { SplitTestContext } from './userContext.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:accountUserSet': undefined
  }
}

/**
 * The signed-in member. The whole app asks this one object, so it has many members: each class of the chain
 * that it extends adds one subject and stands in a file of its own in `account/`.
 */
export class AccountService extends AccountOccasions {
  async initFromLocalStorage() {
    await Promise.all([
      this.restore('accountUser', (user: AccountUser) => (this.accountUser = user)).then(() =>
        service(OfflineQueues).open(),
      ),
      this.restore(
        'userPreferences',
        (preferences: Record<string, string>) => (this.userPreferences = preferences),
      ),
      this.restore('splitTestContext', (context: SplitTestContext) => (this.splitTestContext = context)),
      this.restore('connectionContext', (context: ConnectionContext) => (this.connectionContext = context)),
    ])
  }

  /**
   * Answers whether the account may be used on this phone. When not, the session is already over, and the
   * rest of the user context must not be handed out.
   */
  async setAccountUser(accountUser: AccountUser): Promise<boolean> {
    this.accountUser = this.asHeld(accountUser)
    this.updateLocalAccountUser()
    broadcast('event:accountUserSet')
    // Before the rest of the user context: what still waits lies over it.
    await service(OfflineQueues).open()
    return this.checkSecureStorage()
  }

  /** Forgets the member. The records in the store go with its wipe, which follows at once. */
  clearData() {
    this.accountUser = {}
    this.splitTestContext = {}
    this.userNotification = {}
    this.userAccountNotifications = []
    this.connectionContext = {}
    this.appointmentContext = {}
    this.consentContext = undefined
    this.onboardingPhoneNumber = undefined
    this.currentAppointment = undefined
    this.analytics.forgetUser()
    this.forgetPreferences()
    for (const key of plainKeysOfMember) plainStore.remove(key)
  }

  /** Only tells the server. A member who wants to sign out does so by `signOut` of `start/`. */
  logout() {
    return this.authHttp.post('/account/logout')
  }

  private async restore<T>(key: string, take: (record: T) => void) {
    const record = await storedRecord(key, {} as T)
    if (record) take(record)
  }
}

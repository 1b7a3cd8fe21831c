import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { setDateZone } from '../../helpers/dates.ts'
import { locale as device } from '../../platform/locale.ts'
import { t } from '../../texts.ts'
import { GeneralService } from '../core/generalService.ts'
import { OfflineQueue, type Outcome } from '../core/offlineQueue.ts'
import { AccountConnections } from './connections.ts'
import type { PreferenceKey } from './preferenceKeys.ts'
import type { Preference, PreferenceValue } from './userContext.ts'

/** One preference, several saved together, or without a value one that goes. */
type Change = Preference | Preference[] | { preference: string; value?: undefined }

/** The member's settings, markers and counters: texts under fixed keys, the same online and offline. */
export abstract class AccountPreferences extends AccountConnections {
  readonly TWO_FACTOR_SMS_PROMPT_EVENT = 'event:accountSMSPrompt'
  /** In the plain store while a changed phone number waits for its code. */
  readonly PHONE_NUMBER_UPDATE_KEY = 'phone_number_updated'

  userPreferences: Partial<Record<string, string>> = {}
  /** The list of the last user context. */
  private listed: Preference[] = []

  protected readonly preferenceQueue = new OfflineQueue<Change>({
    key: 'offlinePreferences',
    about: (change) => [change].flat().map(({ preference }) => preference),
    send: ([change]) => this.sendPreference(change),
    refused: () => {
      this.applyChanges()
      service(GeneralService).showToast(t('PREFERENCE_NOT_SAVED'))
    },
  })

  get offlinePreferences() {
    return this.preferenceQueue.entries
  }

  getUserPreference(key: PreferenceKey) {
    return this.userPreferences[key]
  }

  hasCompletedOnboarding() {
    return this.getUserPreference('last_nux_state') === 'completed'
  }

  /** Something for accounts that sign in through another service. */
  usesSocialLogin() {
    return this.getUserPreference('oauth_signup')
  }

  /** The list of a user context. What it does not know yet stays in force. */
  setUserPreferences(preferences: Preference[] = [], onAccountCreation = false, onAccountSignIn = false) {
    this.listed = preferences
    this.applyChanges()
    this.promptForMFA(onAccountCreation, onAccountSignIn)
  }

  /**
   * The function runs, and `delivered` or `kept` is answered, once the change is safe. An unchanged value is
   * left alone. Never rejects: what the server refuses, the member is told here.
   */
  async setUserPreference(
    key: PreferenceKey,
    value: PreferenceValue | boolean | null | undefined,
    onSaved?: () => void,
  ): Promise<Outcome | 'unchanged'> {
    if (value === undefined || value === null) {
      console.warn(`MISSING VALUE while setting preference: ${key}`)
      return 'unchanged'
    }
    if (!this.isLoggedIn()) {
      if (onSaved) setTimeout(onSaved)
      return 'unchanged'
    }
    const change = { preference: key, value: asSent(value) }
    if (asText(change.value) === this.userPreferences[key] && !this.isWaiting(key)) return 'unchanged'
    return this.change(change, onSaved)
  }

  /** Many at once, each record from keys to values. */
  saveUserPreferences(
    records: Partial<Record<PreferenceKey, PreferenceValue | boolean>>[],
    onSaved?: () => void,
  ) {
    const changes = records.flatMap(Object.entries).map(([preference, value]) => ({
      preference,
      value: asSent(value),
    }))
    return this.change(changes, onSaved)
  }

  /** Before the member enters a community: at first, and again when the last time is long ago. */
  shouldShowCommunityRules() {
    const lastViewed = this.getUserPreference('last_viewed_community_rules')
    if (this.getUserPreference('viewed_community_rules') !== 'true' || !lastViewed) return true
    const { requiredTimeDiff, period } = this.environment.getCommunityRulesConfig()
    const due = new Date(lastViewed)
    if (period === 'days') due.setUTCDate(due.getUTCDate() + requiredTimeDiff)
    else due.setUTCMonth(due.getUTCMonth() + requiredTimeDiff)
    return Date.now() >= due.getTime()
  }

  clearUserPreference(key: PreferenceKey) {
    return this.change({ preference: key })
  }

  /** The zone that the member chose, or else the device's. */
  getUserTimeZone() {
    return this.getUserPreference('preferred_timezone') ?? device.timeZone()
  }

  /** For the dates on the screen and for every request. */
  setupAccountTimezone(zone: string) {
    this.authHttp.setActiveTimezone(zone)
    setDateZone(zone)
  }

  hasUpdatedPhoneNumber() {
    return !!this.storage.getItemSync(this.PHONE_NUMBER_UPDATE_KEY)
  }

  /** Asks members without codes by SMS to enrol: after each sign-in, and whenever their data arrives. */
  private promptForMFA(onAccountCreation: boolean, onAccountSignIn: boolean) {
    // Onboarding asks new members itself when it ends.
    const isDue = !onAccountCreation && this.hasCompletedOnboarding()
    if (!isDue || this.accountUser.user?.twoFactor === 'sms') return
    if (onAccountSignIn || !this.hasUpdatedPhoneNumber()) broadcast(this.TWO_FACTOR_SMS_PROMPT_EVENT)
  }

  protected forgetPreferences() {
    this.listed = []
    this.userPreferences = {}
  }

  private applyChanges() {
    this.userPreferences = {}
    this.hold([...this.listed, ...this.preferenceQueue.latest])
  }

  private async change(change: Change, onSaved?: () => void) {
    this.hold([change])
    const outcome = await this.preferenceQueue.add(change)
    if (outcome === 'delivered' || outcome === 'kept') onSaved?.()
    return outcome
  }

  private hold(changes: Change[]) {
    for (const { preference, value } of changes.flat()) {
      if (value === undefined) delete this.userPreferences[preference]
      else this.userPreferences[preference] = asText(value)
    }
    this.updateLocalPreferences()
    this.setupAccountTimezone(this.getUserTimeZone())
  }

  private isWaiting(key: string) {
    return this.offlinePreferences.flat().some(({ preference }) => preference === key)
  }

  private sendPreference(change: Change) {
    const isBatch = Array.isArray(change)
    const call = isBatch ? 'preferences' : change.value === undefined ? 'clearPreference' : 'preference'
    return this.authHttp.post(`/account/${call}`, change)
  }

  private updateLocalPreferences() {
    this.storage.setItem('userPreferences', JSON.stringify(this.userPreferences))
  }
}

/** Switches are kept as the texts "true" and "false". */
function asSent(value: PreferenceValue | boolean): PreferenceValue {
  return typeof value === 'boolean' ? String(value) : value
}

function asText(value: PreferenceValue) {
  return value instanceof Date ? value.toISOString() : String(value)
}

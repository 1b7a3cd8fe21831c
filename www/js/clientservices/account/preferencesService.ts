import { watch } from 'vue'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { GeneralService } from '../core/generalService.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { OfflineQueue, type Outcome } from '../core/offlineQueue/offlineQueue.ts'
import type { Preference, PreferenceValue } from '../memberSession/userContext.ts'
import { AccountService } from './accountService.ts'
import { LocaleService } from './localeService.ts'
import type { PreferenceKey } from './preferenceKeys.ts'

/** One preference, several saved together, or without a value one that goes. */
type Change = Preference | Preference[] | { preference: string; value?: undefined }

/** The member's settings, markers and counters: texts under fixed keys, the same online and offline. */
export class PreferencesService extends MemberService {
  private readonly account = service(AccountService)
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly locale = service(LocaleService)

  userPreferences: Partial<Record<string, string>> = this.stored('userPreferences', () => ({}))
  /** The list of the last user context. */
  listedPreferences: Preference[] = this.held('listedPreferences', () => [])

  protected override readonly contextParts: ContextParts = {
    userPreferences: { form: [], take: (preferences) => this.setUserPreferences(preferences) },
  }

  private readonly preferenceQueue = new OfflineQueue<Change>({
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
  setUserPreferences(preferences?: Preference[]) {
    this.listedPreferences = preferences ?? []
    this.applyChanges()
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
    if (!this.account.isLoggedIn()) {
      if (onSaved) setTimeout(onSaved)
      return 'unchanged'
    }
    const change = { preference: key, value: asSent(value) }
    if (asText(change.value) === this.userPreferences[key] && !this.isWaiting(key)) return 'unchanged'
    return this.change(change, onSaved)
  }

  /** Fulfilled when no change of it waits for the server any more. */
  async whenSent(key: PreferenceKey) {
    if (!this.isWaiting(key)) return
    await new Promise<void>((tell) => {
      const stop = watch(
        () => this.isWaiting(key),
        () => {
          stop()
          tell()
        },
      )
    })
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

  disabledStreak() {
    return this.getUserPreference('disable_streak') === 'true'
  }

  private applyChanges() {
    this.userPreferences = {}
    this.hold([...this.listedPreferences, ...this.preferenceQueue.latest])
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
    this.store('userPreferences')
    this.locale.applyPreferences()
  }

  private isWaiting(key: string) {
    return this.offlinePreferences.flat().some(({ preference }) => preference === key)
  }

  private sendPreference(change: Change) {
    const isBatch = Array.isArray(change)
    const call = isBatch ? 'preferences' : change.value === undefined ? 'clearPreference' : 'preference'
    return this.authHttp.post(`/account/${call}`, change)
  }
}

/** Switches are kept as the texts "true" and "false". */
function asSent(value: PreferenceValue | boolean): PreferenceValue {
  return typeof value === 'boolean' ? String(value) : value
}

function asText(value: PreferenceValue) {
  return value instanceof Date ? value.toISOString() : String(value)
}

import { reportCaught } from '../../foundation/errors.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { clearUnencrypted, encryptedStore } from '../../platform/encryptedStore.ts'
import { lifecycle } from '../../platform/lifecycle.ts'
import { lockScreen } from '../../platform/lockScreen.ts'
import type { PlainKey } from '../../platform/plainKeys.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { secureStores, type SecureStore } from '../../platform/secureStore.ts'
import { t } from '../../texts.ts'
import { Environment } from './environmentService.ts'
import { isFirstRun, markFirstRun } from './firstRun.ts'
import { GeneralService } from './generalService.ts'
import { LogService } from './logService.ts'
import { StartupReads } from './startupReads.ts'
import { compress, decode, withoutSeparators } from './storageEncoding.ts'
import { Turns, writeAlone } from './turns.ts'
import { holdsUnsent } from './offlineQueue/unsent.ts'

const MINUTE = 60_000

export interface ReadOptions {
  /** A failed read does not count as done, and the start goes on waiting for the key. */
  preventRetrievalFailureRecording?: boolean
}

/**
 * Keeps what must survive a restart, encrypted: in the phone's secure store, or in the plain store where
 * there is no secure one or no lock screen to guard it.
 */
export class StorageService extends Service {
  private readonly environment = service(Environment)
  private readonly log = service(LogService)
  private opening?: Promise<void>
  private secureStore?: SecureStore
  private isEncrypting = false
  private isOpen = false
  /** What the server does not have yet waits for no other record: the phone may end the app at any time. */
  private readonly turns = { unsent: new Turns(), rest: new Turns() }
  private lastNotice = 0
  private readonly startupReads = new StartupReads()
  /** Called by the start, once the store holds only what may be read. */
  letRead!: () => void
  readonly whenReadable = new Promise<void>((resolve) => (this.letRead = resolve))
  /** What it holds belongs to nobody any more. */
  isToBeWiped = false

  /** Fulfilled, whatever the phone offers, once values can be read and written. */
  initialize(): Promise<void> {
    this.opening ??= this.open()
    return this.opening
  }

  private async open() {
    await lifecycle.ready
    try {
      this.secureStore = this.environment.isStorageAllowed() ? await secureStores.open('tarnwick') : undefined
      if (!this.secureStore) console.warn('Encrypted storage is not available.')
    } catch (error) {
      console.error('The secure store does not open', error)
    }
    this.isEncrypting = !!this.secureStore && (await this.isGuarded())
    this.isOpen = true
  }

  private async isGuarded() {
    if (!this.environment.isAndroid()) return true
    try {
      const isSecure = await this.isKeyguardSecure()
      if (!isSecure) console.warn('WARNING: StorageService is not encrypting data.')
      return isSecure
    } catch (error) {
      this.log.logError('There was an error determining if the keyguard was secure', { error })
      return false
    }
  }

  /** Whether a PIN, pattern or password guards the phone. Rejects where that cannot be told. */
  async isKeyguardSecure(): Promise<boolean> {
    if (this.environment.isWebDebug() || this.environment.simulatesSecureDevice()) return true
    const isSecure = await lockScreen.isSecure()
    if (isSecure === undefined) throw new Error('The lock screen cannot be asked')
    return isSecure
  }

  async getItemAsync(key: string, options: ReadOptions = {}): Promise<string | undefined> {
    const store = this.opened(`Cannot retrieve item [${key}].`)
    this.startupReads.begin(key)
    try {
      const value = await this.turnsFor(key).read(async () => decode(await store.get(key)))
      this.startupReads.end(key)
      return value
    } catch (error) {
      console.error(`StorageService error retrieving [${key}]`, error)
      if (!options.preventRetrievalFailureRecording) this.startupReads.end(key)
      throw error
    }
  }

  /** Calls neither function while the store is not open. */
  getItem(
    key: string,
    found: (value: string | undefined) => void,
    failed: (error: unknown) => void = () => {},
  ) {
    if (!this.isOpen) return console.error(`Cannot retrieve item [${key}]. Storage has not been initialized.`)
    this.getItemAsync(key)
      .then(found, failed)
      .catch((error: unknown) => reportCaught(error, `The reader of [${key}] failed`))
  }

  /** Fulfilled when the value is safe; rejects when it is not. */
  async setItemAsync(key: string, value: string): Promise<void> {
    const store = this.opened(`Cannot set item [${key}].`)
    await this.writeItem(key, () => this.put(store, key, value))
  }

  /** The same for a value made of the one that stands there, without a write of another tab in between. */
  async changeItemAsync(key: string, change: (value?: string) => string | undefined): Promise<void> {
    const store = this.opened(`Cannot change item [${key}].`)
    const write = async () => {
      const value = change(await decode(await store.get(key)))
      await (value === undefined ? store.remove(key) : this.put(store, key, value))
    }
    await this.writeItem(key, () => oneTabAtATime(key, write))
  }

  private async put(store: SecureStore, key: string, value: string) {
    const text = withoutSeparators(value)
    await store.set(key, this.compresses() ? await compress(text) : text)
  }

  private async writeItem(key: string, write: () => Promise<void>) {
    await this.turnsFor(key)
      .write(write)
      .catch((error: unknown) => {
        console.error(`StorageService error setting [${key}]`, error)
        if (isFull(error)) this.notify('STORAGE_FULL')
        throw error
      })
  }

  /** A failure is logged only. */
  setItem(key: string, value: string) {
    this.setItemAsync(key, value).catch(() => {})
  }

  async removeItemAsync(key: string): Promise<void> {
    const store = this.opened(`Cannot remove item [${key}].`)
    await this.turnsFor(key)
      .write(() => store.remove(key))
      .catch((error: unknown) => {
        console.error('StorageService Error, ', error, key)
        throw error
      })
  }

  /** A failure is logged only. */
  removeItem(key: string) {
    this.removeItemAsync(key).catch(() => {})
  }

  /**
   * For what nobody may find any more, even when the phone ends the app in the next moment. Once more in its
   * turn: a write that is under way may bring the value back.
   */
  removeAtOnce(key: string) {
    const remove = async () => this.opened(`Cannot remove item [${key}].`).remove(key)
    remove().catch(() => {})
    this.removeItem(key)
  }

  /**
   * Removes every value but those to be spared. Also wipes the store that is not in use: the lock screen may
   * have been switched on or off since.
   */
  async clear(isSpared?: (key: string) => boolean): Promise<void> {
    this.opened('Cannot clear.')
    // At once: whoever writes there directly does not wait for its turn.
    if (!this.isEncrypting) clearUnencrypted()
    const wipe = () => Promise.all([encryptedStore.clear(isSpared), this.secureStore?.clear(isSpared)])
    this.isToBeWiped = true
    await writeAlone(Object.values(this.turns), wipe).catch((error: unknown) => {
      console.error('Failed to clear secure storage', error)
      throw error
    })
    this.isToBeWiped = false
  }

  storeItem(key: PlainKey, value: string) {
    plainStore.set(key, value)
  }

  getItemSync(key: PlainKey) {
    return plainStore.get(key)
  }

  removeItemSync(key: PlainKey) {
    plainStore.remove(key)
  }

  storeInsecureItem(key: PlainKey, value: string) {
    plainStore.set(key, withoutSeparators(value))
  }

  getInsecureItemAsync(key: PlainKey): Promise<string | undefined> {
    this.startupReads.begin(key)
    this.startupReads.end(key)
    return decode(plainStore.get(key))
  }

  /** True on the first start after an install: what an earlier install left behind is to be wiped. */
  checkForFirstRun(): Promise<boolean> {
    return isFirstRun()
  }

  setFirstRun() {
    markFirstRun()
  }

  /** From here on `event:initializedFromStorage` waits for every read that is begun. */
  trackInit() {
    this.startupReads.track()
  }

  stopTracking() {
    this.startupReads.stopTracking()
  }

  isInitComplete() {
    return this.startupReads.isComplete
  }

  /** Runs the function once the start-up reads are done: now, or on `event:initializedFromStorage`. */
  onceInitialized(run: () => void) {
    this.startupReads.onceComplete(run)
  }

  private opened(refusal: string): SecureStore {
    if (this.isOpen) return this.isEncrypting ? this.secureStore! : encryptedStore
    console.error(`${refusal} Storage has not been initialized.`)
    throw new Error('Storage has not been initialized')
  }

  private turnsFor(key: string) {
    return holdsUnsent(key) ? this.turns.unsent : this.turns.rest
  }

  /** Many records may fail at the same time: one notice is enough. */
  notify(text: 'STORAGE_FULL' | 'NOT_YET_SAVED') {
    if (Date.now() - this.lastNotice < MINUTE) return
    this.lastNotice = Date.now()
    service(GeneralService).showToast(t(text))
  }

  private compresses() {
    return (
      this.environment.isAndroid() ||
      (this.environment.isIos() && this.environment.getDeviceMajorVersion() >= 12)
    )
  }
}

const oneTabAtATime = (key: string, write: () => Promise<void>) =>
  globalThis.navigator?.locks ? navigator.locks.request(key, write) : write()

/** A browser says it by name, an iPhone by the number of its error. */
function isFull(error: unknown) {
  return error instanceof Error && (error.name === 'QuotaExceededError' || error.message.includes('(-34)'))
}

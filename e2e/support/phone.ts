import type { BrowserContext, Page } from '@playwright/test'
import { Bridge } from './phone/bridge.ts'
import { filePlugins, serveFiles } from './phone/files.ts'
import { askForDevices, HealthStore, LockScreenCard, mediaPlugins } from './phone/media.ts'
import { notificationPlugins, Notifications } from './phone/notifications.ts'
import { storePlugins } from './phone/stores.ts'
import { systemPlugins } from './phone/system.ts'

export type Platform = 'android' | 'ios'

const phones = new WeakMap<BrowserContext, Phone>()

/** The phone around the app, where the journey has one. */
export const phoneOf = (page: Page) => phones.get(page.context())

/**
 * A pretended phone: the app believes that it runs on one, and its calls to the plugins end here, in small
 * fakes. What a phone keeps is kept here too, so it outlives a killed app.
 *
 *     test('…', async ({ page, phone }) => {
 *       await openWithSession(page, member)
 *       await phone.leaveApp()
 */
export class Phone {
  readonly platform: Platform
  /** Whether a PIN or a pattern guards it. */
  hasLockScreen = true
  hasScreenReader = false
  /** The encrypted store, and the small one. */
  readonly secrets = new Map<string, string>()
  readonly preferences = new Map<string, string>()
  /** The app's own, by their paths. */
  readonly files = new Map<string, Buffer>()
  readonly notifications = new Notifications(this)
  readonly card = new LockScreenCard()
  readonly health = new HealthStore()
  /** The address of what the camera takes next and the gallery holds. Without one, the member closes them. */
  picture?: string
  /** What the member picks next, such as "2030-01-31T21:00". Without it, they close the picker. */
  pickedTime?: string
  /** `setOnline` changes it. */
  online = true
  private readonly context: BrowserContext
  private readonly bridge: Bridge

  private constructor(context: BrowserContext, platform: Platform) {
    this.context = context
    this.platform = platform
    this.bridge = new Bridge({
      ...storePlugins(this),
      ...filePlugins(this),
      ...notificationPlugins(this),
      ...mediaPlugins(this),
      ...systemPlugins(this),
    })
  }

  static async around(context: BrowserContext, platform: Platform = 'android') {
    const found = phones.get(context)
    if (found) return found
    const phone = new Phone(context, platform)
    phones.set(context, phone)
    await phone.bridge.open(context, platform)
    await serveFiles(context, phone)
    await askForDevices(context, phone)
    return phone
  }

  /** What the app has asked of the phone, oldest first, such as `{ call: 'Haptics.impact', options }`. */
  get calls() {
    return this.bridge.calls
  }

  get isRunning() {
    return this.bridge.page?.isClosed() === false
  }

  /** The member is in another app, or has switched the screen off. */
  async leaveApp() {
    await this.setHidden(true)
    await this.emit('App', 'pause')
    await this.emit('App', 'appStateChange', { isActive: false })
  }

  async returnToApp() {
    await this.setHidden(false)
    await this.comeToFront()
  }

  /** The system asks the member something. Android pauses the app under it, also when it answers by itself. */
  async showDialog() {
    if (this.platform === 'android') {
      await this.emit('App', 'pause')
      return this.comeToFront()
    }
    for (const isActive of [false, true]) await this.emit('App', 'appStateChange', { isActive })
  }

  /** Ends the app at once, as phones do with one that rests in the background. */
  async killApp() {
    await this.bridge.end()
  }

  /** Starts the app, after a kill if it still runs. The page is a new one. */
  async startApp(): Promise<Page> {
    if (this.isRunning) await this.killApp()
    await this.notifications.tellStart()
    const page = await this.context.newPage()
    await page.goto('/')
    return page
  }

  async pressBack() {
    await this.emit('App', 'backButton', { canGoBack: true })
  }

  /** One of the app's own addresses, tapped elsewhere. Where the app does not run, `startApp` follows. */
  async openLink(url: string) {
    await this.emit('App', 'appUrlOpen', { url }, 'kept')
  }

  async setOnline(isOnline: boolean) {
    this.online = isOnline
    await this.context.setOffline(!isOnline)
    await this.emit('Network', 'networkStatusChange', this.networkStatus)
  }

  /** Its Wi-Fi blocks Android's own check of the internet, as many clinics and companies do. */
  get networkStatus() {
    const connected = this.online && this.platform === 'ios'
    return { connected, connectionType: this.online ? 'wifi' : 'none' } as const
  }

  /** Until the app has written its records, one after the other. */
  async hasStored() {
    const writes = () => this.calls.filter(({ call }) => call === 'SecureStorage.internalSetItem').length
    let before
    do {
      before = writes()
      // Half-written words are stored 300 ms after the last letter.
      await new Promise((resolve) => setTimeout(resolve, 400))
    } while (writes() > before)
  }

  /** Until the app has noted that the server has the changes of that queue: it would send them once more. */
  async hasNotedAsSent(queue: string) {
    await this.hasStored()
    while (this.secrets.has(`capacitor-storage_tarnwick.${queue}`))
      await new Promise((resolve) => setTimeout(resolve, 50))
  }

  emit(...event: Parameters<Bridge['emit']>) {
    return this.bridge.emit(...event)
  }

  private async comeToFront() {
    await this.emit('App', 'appStateChange', { isActive: true })
    await this.emit('App', 'resume')
    // Android tells of it again with every return.
    if (this.platform === 'android') await this.emit('Network', 'networkStatusChange', this.networkStatus)
  }

  private async setHidden(hidden: boolean) {
    await this.bridge.page?.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  }
}

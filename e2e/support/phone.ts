import { readFileSync } from 'node:fs'
import type { BrowserContext, Page } from '@playwright/test'
import { filePlugins, serveFiles } from './phone/files.ts'
import { notificationPlugins, Notifications } from './phone/notifications.ts'
import { storePlugins } from './phone/stores.ts'
import { systemPlugins } from './phone/system.ts'

interface Call {
  pluginId: string
  methodName: string
  callbackId: string
  options: Record<string, unknown>
}

interface Listener {
  plugin: string
  event: string
  callbackId: string
}

// The half of the bridge that phones put into every page. It is the same for both.
const bridge = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js')
const phones = new WeakMap<BrowserContext, Phone>()

/** The phone around the app, where the journey has one. */
export const phoneOf = (page: Page) => phones.get(page.context())

/**
 * A pretended phone: the app believes that it runs on one, and the plugins' real calls end here, in small
 * fakes. All that a phone keeps is kept here too, so it outlives a killed app.
 *
 *     test('…', async ({ page, phone }) => {
 *       await openWithSession(page, member)
 *       await phone.leaveApp()
 */
export class Phone {
  readonly platform: 'android' | 'ios'
  /** What the app has asked of the phone, oldest first, such as `{ call: 'Haptics.impact', options }`. */
  readonly calls: { call: string; options: Record<string, unknown> }[] = []
  /** The encrypted store, and the small one. */
  readonly secrets = new Map<string, string>()
  readonly preferences = new Map<string, string>()
  /** The app's own, by their paths. */
  readonly files = new Map<string, Buffer>()
  /** Whether a PIN or a pattern guards the phone. */
  hasLockScreen = true
  readonly notifications = new Notifications(this)
  private readonly plugins: Record<string, object>
  private readonly context: BrowserContext
  private page?: Page
  /** Changes with every new document, which knows nothing of the listeners of the last one. */
  private run?: string
  private listeners: Listener[] = []
  private kept: { plugin: string; event: string; data: unknown }[] = []

  private constructor(context: BrowserContext, platform: 'android' | 'ios') {
    this.context = context
    this.platform = platform
    this.plugins = {
      ...storePlugins(this),
      ...filePlugins(this),
      ...systemPlugins(this),
      ...notificationPlugins(this),
    }
  }

  static async around(context: BrowserContext, platform: 'android' | 'ios' = 'android') {
    const phone = phones.get(context) ?? new Phone(context, platform)
    if (phones.has(context)) return phone
    phones.set(context, phone)
    await context.exposeBinding('callPhone', ({ page }, run: string, call: string) =>
      phone.answer(page, run, JSON.parse(call) as Call),
    )
    await serveFiles(context, phone)
    await context.addInitScript({ content: phone.scriptOfPage() })
    return phone
  }

  /** The member is in another app, or has switched the screen off. */
  async leaveApp() {
    await this.setHidden(true)
    await this.emit('App', 'pause')
    await this.emit('App', 'appStateChange', { isActive: false })
  }

  async returnToApp() {
    await this.setHidden(false)
    await this.emit('App', 'resume')
    await this.emit('App', 'appStateChange', { isActive: true })
  }

  /** Ends the app at once, as phones do with one that rests in the background. */
  async killApp() {
    await this.page?.close()
  }

  /** Starts the app anew, after a kill or beside nothing. */
  async startApp(): Promise<Page> {
    await this.killApp()
    this.page = await this.context.newPage()
    await this.page.goto('/')
    return this.page
  }

  /** The app writes its records one after the other. */
  async hasStored() {
    const writes = () => this.calls.filter(({ call }) => call === 'SecureStorage.internalSetItem').length
    for (let before = -1; before !== writes();) {
      before = writes()
      await new Promise((resolve) => setTimeout(resolve, 200))
    }
  }

  async pressBack() {
    await this.emit('App', 'backButton', { canGoBack: true })
  }

  /** A link elsewhere on the phone. It also opens the app when that does not run: see `startApp`. */
  async openLink(url: string) {
    await this.emit('App', 'appUrlOpen', { url }, 'kept')
  }

  async setOnline(connected: boolean) {
    await this.context.setOffline(!connected)
    this.online = connected
    await this.emit('Network', 'networkStatusChange', this.networkStatus)
  }
  private online = true

  get networkStatus() {
    return { connected: this.online, connectionType: this.online ? 'wifi' : 'none' } as const
  }

  /** An event of a plugin. One that is kept waits for its first listener, as some plugins have it. */
  async emit(plugin: string, event: string, data?: unknown, kept?: 'kept') {
    const heard = this.isRunning()
      ? this.listeners.filter((listener) => listener.plugin === plugin && listener.event === event)
      : []
    if (!heard.length && kept) this.kept.push({ plugin, event, data })
    for (const { callbackId } of heard) await this.tell(callbackId, data)
  }

  private isRunning() {
    return this.page !== undefined && !this.page.isClosed()
  }

  private async tell(callbackId: string, data: unknown) {
    await this.page!.evaluate((result) => window.Capacitor.fromNative(result), {
      callbackId,
      success: true,
      save: true,
      data,
    })
  }

  private async answer(page: Page, run: string, { pluginId, methodName, callbackId, options }: Call) {
    if (run !== this.run) this.listeners = []
    Object.assign(this, { page, run })
    if (methodName === 'addListener') return this.listen(pluginId, options.eventName as string, callbackId)
    if (methodName === 'removeListener')
      return this.forget(({ callbackId }) => callbackId === options.callbackId)
    if (methodName === 'removeAllListeners') this.forget(({ plugin }) => plugin === pluginId)

    this.calls.push({ call: `${pluginId}.${methodName}`, options })
    const plugin = this.plugins[pluginId] as Record<string, (options: unknown) => unknown> | undefined
    try {
      return { callbackId, success: true, data: await plugin?.[methodName]?.(options) }
    } catch (error) {
      const { message, code } = error as Error & { code?: string }
      return { callbackId, success: false, error: { message, code } }
    }
  }

  private listen(plugin: string, event: string, callbackId: string) {
    this.listeners.push({ plugin, event, callbackId })
    const waiting = this.kept.filter((one) => one.plugin === plugin && one.event === event)
    this.kept = this.kept.filter((one) => !waiting.includes(one))
    for (const { data } of waiting) void this.tell(callbackId, data)
  }

  private forget(isMeant: (listener: Listener) => boolean) {
    this.listeners = this.listeners.filter((listener) => !isMeant(listener))
  }

  private async setHidden(hidden: boolean) {
    await this.page?.evaluate((hidden) => {
      Object.defineProperty(document, 'hidden', { value: hidden, configurable: true })
      document.dispatchEvent(new Event('visibilitychange'))
    }, hidden)
  }

  private scriptOfPage() {
    const headers = Object.entries(this.plugins).map(([name, methods]) => ({
      name,
      methods: [
        { name: 'addListener' },
        { name: 'removeListener' },
        ...['removeAllListeners', ...Object.keys(methods)].map((name) => ({ name, rtype: 'promise' })),
      ],
    }))
    const way =
      this.platform === 'android'
        ? 'androidBridge'
        : 'webkit = { messageHandlers: {} }, window.webkit.messageHandlers.bridge'
    return `
      window.Capacitor = { Plugins: {}, PluginHeaders: ${JSON.stringify(headers)} }
      window.WEBVIEW_SERVER_URL = location.origin
      const run = String(Math.random())
      window.${way} = {
        postMessage: async (call) => {
          const answer = await window.callPhone(run, typeof call === 'string' ? call : JSON.stringify(call))
          if (answer) window.Capacitor.fromNative(answer)
        },
      }
      ${bridge}`
  }
}

declare global {
  interface Window {
    Capacitor: { fromNative(result: object): void }
  }
}

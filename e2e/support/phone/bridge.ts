import { readFileSync } from 'node:fs'
import type { BrowserContext, Page } from '@playwright/test'

/** Methods named as the plugin's own. One with a second parameter calls it back as often as it likes. */
export type Plugin = Record<string, (options: never, tell: never) => unknown>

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

// The half of the bridge that phones put into every page, the same for both.
const source = readFileSync('node_modules/@capacitor/android/capacitor/src/main/assets/native-bridge.js')

/** Takes the app's calls to the plugins and the plugins' events to the app. */
export class Bridge {
  page?: Page
  readonly calls: { call: string; options: Record<string, unknown> }[] = []
  private readonly plugins: Record<string, Plugin>
  /** Changes with every new document, which knows nothing of the listeners of the last one. */
  private run?: string
  private listeners: Listener[] = []
  private kept: { plugin: string; event: string; data: unknown }[] = []

  constructor(plugins: Record<string, Plugin>) {
    this.plugins = plugins
  }

  async open(context: BrowserContext, platform: 'android' | 'ios') {
    await context.exposeBinding('callPhone', ({ page }, run: string, call: string) =>
      this.receive(page, run, JSON.parse(call) as Call),
    )
    await context.addInitScript({ content: this.scriptOfPage(platform) })
  }

  async end() {
    this.kept = []
    await this.page?.close()
  }

  /** One that is kept waits for its first listener, as some plugins have it. */
  async emit(plugin: string, event: string, data?: unknown, kept?: 'kept') {
    const heard = this.page?.isClosed()
      ? []
      : this.listeners.filter((listener) => listener.plugin === plugin && listener.event === event)
    if (!heard.length && kept) this.kept.push({ plugin, event, data })
    for (const { callbackId } of heard) await this.tell(callbackId, data)
  }

  private async receive(page: Page, run: string, { pluginId, methodName, callbackId, options }: Call) {
    if (run !== this.run) this.listeners = []
    Object.assign(this, { page, run })
    if (methodName === 'addListener') return this.listen(pluginId, options.eventName as string, callbackId)
    if (methodName === 'removeListener') return this.forget(options.callbackId as string)

    this.calls.push({ call: `${pluginId}.${methodName}`, options })
    const method = this.plugins[pluginId]?.[methodName]
    const tell = callbackId === '-1' ? undefined : (data: unknown) => this.tell(callbackId, data)
    try {
      const data = await method?.(options as never, tell as never)
      return method && callsBack(method) ? undefined : { callbackId, success: true, data }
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

  private forget(callbackId: string) {
    this.listeners = this.listeners.filter((listener) => listener.callbackId !== callbackId)
  }

  private async tell(callbackId: string, data: unknown) {
    const result = { callbackId, success: true, save: true, data }
    await this.page!.evaluate((result) => window.Capacitor.fromNative(result), result)
  }

  private scriptOfPage(platform: 'android' | 'ios') {
    const headers = Object.entries(this.plugins).map(([name, plugin]) => ({
      name,
      methods: [
        { name: 'addListener' },
        { name: 'removeListener' },
        ...Object.entries(plugin).map(([name, method]) => ({
          name,
          rtype: callsBack(method) ? 'callback' : 'promise',
        })),
      ],
    }))
    const gate = platform === 'ios' ? 'webkit = { messageHandlers: { bridge } }' : 'androidBridge = bridge'
    return `{
      const run = String(Math.random())
      const bridge = {
        async postMessage(call) {
          const answer = await callPhone(run, typeof call === 'string' ? call : JSON.stringify(call))
          if (answer) Capacitor.fromNative(answer)
        },
      }
      window.${gate}
      window.WEBVIEW_SERVER_URL = location.origin
      window.Capacitor = { Plugins: {}, PluginHeaders: ${JSON.stringify(headers)} }
    }
    ${source}`
  }
}

const callsBack = (method: Plugin[string]) => method.length > 1

declare global {
  interface Window {
    Capacitor: { fromNative(result: object): void }
  }
}

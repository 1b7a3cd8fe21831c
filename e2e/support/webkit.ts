import { spawn, type ChildProcess } from 'node:child_process'
import { existsSync } from 'node:fs'
import { expect } from '@playwright/test'
import { freePorts } from '../../scripts/ports.mjs'

const DRIVER = '/usr/bin/WebKitWebDriver'
const SCREEN = '/usr/bin/Xvfb'
/** How WebDriver names an element in its replies. */
const ELEMENT = 'element-6066-11e4-a52e-4f735466cecf'
const ENTER = '\uE007'
/** As long as for a step of the other journeys. */
const PATIENCE = 30_000

/** The engine of every iPhone, as Debian has it: driven by plain requests, on a screen that nobody sees. */
export class WebKit {
  static readonly isInstalled = existsSync(DRIVER) && existsSync(SCREEN)
  private session = ''
  private readonly address: string
  private readonly processes: ChildProcess[]

  private constructor(address: string, processes: ChildProcess[]) {
    this.address = address
    this.processes = processes
  }

  static async start() {
    const { APP_PORT: port, SERVER_PORT: screen } = await freePorts()
    const env = { ...process.env, DISPLAY: `:${screen}`, NO_AT_BRIDGE: '1' }
    const webkit = new WebKit(`http://127.0.0.1:${port}`, [
      spawn(SCREEN, [`:${screen}`, '-nolisten', 'tcp', '-screen', '0', '800x1000x24']),
      spawn(DRIVER, [`--port=${port}`], { env }),
    ])
    while (!(await fetch(`${webkit.address}/status`).catch(() => false)))
      await new Promise((resolve) => setTimeout(resolve, 50))
    const { sessionId } = await webkit.ask<{ sessionId: string }>('POST', '', { capabilities: {} })
    webkit.session = `/${sessionId}`
    await webkit.ask('POST', '/timeouts', { implicit: PATIENCE })
    await webkit.ask('POST', '/window/rect', { width: 390, height: 844 })
    return webkit
  }

  async end() {
    await this.ask('DELETE', '').catch(() => {})
    for (const child of this.processes) child.kill()
  }

  async open(url: string) {
    await this.ask('POST', '/url', { url })
  }

  async reload() {
    await this.ask('POST', '/refresh', {})
  }

  /** Waits until there is one. */
  async find(xpath: string) {
    const found = await this.ask<Record<string, string>>('POST', '/element', { using: 'xpath', value: xpath })
    return found[ELEMENT]!
  }

  /** A screen takes no taps in its first moments. */
  async click(xpath: string) {
    await expect(async () => this.ask('POST', `/element/${await this.find(xpath)}/click`, {})).toPass({
      timeout: PATIENCE,
    })
  }

  async fill(xpath: string, text: string) {
    await this.ask('POST', `/element/${await this.find(xpath)}/value`, { text })
  }

  submit(xpath: string) {
    return this.fill(xpath, ENTER)
  }

  /** As a screen reader hears it. */
  async roleOf(xpath: string) {
    return this.ask<string>('GET', `/element/${await this.find(xpath)}/computedrole`)
  }

  run<Answer>(script: string) {
    return this.ask<Answer>('POST', '/execute/sync', { script, args: [] })
  }

  private async ask<Answer>(method: string, path: string, body?: object): Promise<Answer> {
    const reply = await fetch(`${this.address}/session${this.session}${path}`, {
      method,
      body: body && JSON.stringify(body),
    })
    const { value } = (await reply.json()) as { value: Answer & { message?: string } }
    if (!reply.ok) throw new Error(`${method} ${path} ${JSON.stringify(body)}: ${JSON.stringify(value)}`)
    return value
  }
}

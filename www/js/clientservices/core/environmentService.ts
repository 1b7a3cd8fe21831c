import { APP_FULL_VERSION } from '../../environments/buildConfig.ts'
import { BUILD_ENV, ENVS } from '../../environments/environments.ts'
import type { EnvironmentSettings } from '../../environments/settings.ts'
import { broadcast } from '../../foundation/events.ts'
import { Service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { lifecycle } from '../../platform/lifecycle.ts'
import { network } from '../../platform/network.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { voiceShortcuts } from '../../platform/voiceShortcuts.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:online': undefined
    'event:offline': undefined
    /** From Wi-Fi to mobile or back. What was connected before may hang without an end. */
    'event:networkSwitched': undefined
  }
}

const POLL_INTERVAL = 300
const POLL_LENGTH = 5000

// The settings of the selected environment are fields of the service itself.
const SettingsHolder = Service as abstract new () => Service & EnvironmentSettings

/** The selected server environment, and what is known of the platform that the app runs on. */
export class Environment extends SettingsHolder {
  private online = true
  private poll?: ReturnType<typeof setInterval>

  constructor() {
    super()
    this.loadEnv(this.getEnvName())
    this.startPoll()
    void lifecycle.ready.then(() => this.followNetwork())
    lifecycle.onResume(() => {
      if (this.poll === undefined) {
        this.startPoll()
        this.stopPollLater()
      }
    })
  }

  getEnvName(): string {
    const chosen = plainStore.get('env')
    return chosen && Object.hasOwn(ENVS, chosen) ? chosen : BUILD_ENV
  }

  loadEnv(envName: string) {
    if (!Object.hasOwn(ENVS, envName)) return
    // What the new environment does not set must not be left over from the old one.
    Object.assign(this, { simulateSecureDevice: undefined, hasLoopbackRooms: undefined }, ENVS[envName])
    if (envName === BUILD_ENV) plainStore.remove('env')
    else plainStore.set('env', envName)
  }

  getAvailableEnvs() {
    return Object.keys(ENVS)
  }

  /** For a web build of its own. This app also answers false when it runs in a browser. */
  isWeb() {
    return false
  }

  /** On while the development server serves the app; a page or a test can set `webDebug` itself. */
  isWebDebug(): boolean {
    return (globalThis as { webDebug?: boolean }).webDebug ?? import.meta.env.MODE === 'development'
  }

  simulatesSecureDevice() {
    return this.simulateSecureDevice
  }

  isStorageAllowed() {
    return this.storageAllowed
  }

  isDevelopment() {
    return this.development
  }

  isIos() {
    return device.info?.platform.toLowerCase() === 'ios'
  }

  canUseSiriNotifications() {
    return this.isIos() && !!voiceShortcuts.client
  }

  isAndroid() {
    return device.info?.platform.toLowerCase() === 'android'
  }

  isIPad() {
    return device.info?.model.includes('iPad') ?? false
  }

  isTablet() {
    return this.isIPad() || window.outerWidth >= 600
  }

  isIphoneX() {
    return (
      this.isIos() && window.devicePixelRatio === 3 && window.innerWidth === 375 && window.innerHeight === 812
    )
  }

  /** -1 without a device, and on purpose also for a version that is a single number. */
  getDeviceMajorVersion() {
    return Number(/^(\d+)\./.exec(device.info?.version ?? '')?.[1] ?? -1)
  }

  getAppVersion() {
    return APP_FULL_VERSION
  }

  getGATrackingCode() {
    return this.gaTrackingCode
  }

  /** Of the service for messages and cards. */
  getMessagingKey() {
    return this.isAndroid() ? this.getBrazeAndroidAPIKey() : this.getBrazeIOSAPIKey()
  }

  getBrazeAndroidAPIKey() {
    return this.brazeAndroidAPIKey
  }

  getBrazeIOSAPIKey() {
    return this.brazeIOSAPIKey
  }

  /** How long a member's consent to the community rules lasts. */
  getCommunityRulesConfig(): { requiredTimeDiff: number; period: 'days' | 'months' } {
    return this.development
      ? { requiredTimeDiff: 1, period: 'days' }
      : { requiredTimeDiff: 3, period: 'months' }
  }

  isOnline() {
    return this.online
  }

  /** Asks the platform now and tells everybody when the answer is a new one. */
  async checkOnlineStatus() {
    const type = await network.connectionType()
    if (type === undefined) return
    // Android at times reports no connection while its web view has one.
    const online = type !== 'none' || (!this.isIos() && navigator.onLine)
    if (online !== this.online) this.setOnline(online)
  }

  private setOnline(online: boolean) {
    console.info(online ? 'ONLINE' : 'OFFLINE')
    this.online = online
    broadcast(online ? 'event:online' : 'event:offline')
  }

  private async followNetwork() {
    let type = await network.connectionType()
    if (type !== undefined) this.setOnline(type !== 'none')
    network.onChange((online, newType) => {
      const isSwitched = this.online && online && newType !== type
      type = newType
      if (online !== this.online) this.setOnline(online)
      if (isSwitched) broadcast('event:networkSwitched')
    })
    this.stopPollLater()
  }

  // Notices get lost while the platform starts or wakes up, so for that time the app asks by itself.
  private startPoll() {
    if (this.isWebDebug()) return
    this.poll = setInterval(() => void this.checkOnlineStatus(), POLL_INTERVAL)
  }

  private stopPollLater() {
    setTimeout(() => {
      clearInterval(this.poll)
      this.poll = undefined
    }, POLL_LENGTH)
  }
}

import { broadcast, once } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { convertToUpperCaseWithUnderScore } from '../../helpers/texts.ts'
import { attribution } from '../../platform/attribution.ts'
import { device } from '../../platform/device.ts'
import { messaging } from '../../platform/messaging.ts'
import { webAnalytics } from '../../platform/webAnalytics.ts'
import type { User } from '../account/accountUser.ts'
import { AuthHttp } from './authHttp.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The outside services know who is signed in. */
    'event:userIdentitySet': undefined
  }
}

type Identity = Pick<User, 'id' | 'email'>

export interface AnalyticsEventOptions {
  category: string
  label?: string
}

const IDENTITY_SETTLES_AFTER = 1000

/** Tells three outside services about the member and the use of the app. A missing one is left out. */
export class AnalyticsService extends Service {
  /** Whether the outside services know who is signed in. */
  isUserIdentitySet = false
  private isStarted = false
  private isDisabled = false
  private user?: Identity
  private settling?: ReturnType<typeof setTimeout>

  initialize(gaCode: string, version: string, currentPage: string, brazeApiKey: string) {
    this.initBraze(brazeApiKey)
    this.isStarted = true
    if (!this.tracker) console.info('No analytics provider.')
    this.tracker?.start(gaCode, { name: 'Tarnwick', version, deviceId: device.info?.uuid })
    // The member may be known before the clients run.
    if (this.user) this.identify(this.user)
    this.pageTrack(currentPage)
  }

  initBraze(brazeApiKey: string) {
    messaging.client?.start(brazeApiKey)
  }

  pageTrack(page: string) {
    this.tracker?.showPage(page)
  }

  /** What happened, never with which value: that may be a mood. */
  eventTrack(action: string, options: AnalyticsEventOptions) {
    this.tracker?.sendEvent({ action, ...options })
  }

  /** For the app's own figures, whatever the member allows others: that something happened, such as `scheduleHabitReminder`. */
  logEvent(name: string, attributes?: Record<string, string | number>) {
    const list = attributes && Object.entries(attributes)
    return service(AuthHttp).post('/account/events', {
      eventName: convertToUpperCaseWithUnderScore(name),
      attributes: list?.map(([paramName, paramValue]) => ({ paramName, paramValue })),
    })
  }

  setUser(user: Identity) {
    this.user = user
    if (this.isStarted) this.identify(user)
    clearTimeout(this.settling)
    this.settling = setTimeout(() => {
      this.isUserIdentitySet = true
      broadcast('event:userIdentitySet')
    }, IDENTITY_SETTLES_AFTER)
  }

  /** At sign-out: who waits for an identity now waits for the next member's. */
  forgetUser() {
    clearTimeout(this.settling)
    attribution.client?.forgetUser().catch((error: unknown) => {
      console.warn('The link service does not know of the sign-out', error)
    })
    this.isUserIdentitySet = false
    this.user = undefined
  }

  onceUserIdentitySet(run: () => void) {
    if (this.isUserIdentitySet) run()
    else once('event:userIdentitySet', run)
  }

  /** No screen views, events or ids for the rest of the run. Messages and links go on. */
  disable() {
    this.isDisabled = true
  }

  private identify({ id, email }: Identity) {
    this.tracker?.setUser(String(id))
    messaging.client?.setUser(String(id), email)
    messaging.client?.logEvent('LOGIN')
    messaging.client?.flush()
    attribution.client?.setUser(String(id)).catch((error: unknown) => {
      console.warn('The link service does not know the member', error)
    })
  }

  private get tracker() {
    return this.isStarted && !this.isDisabled ? webAnalytics.client : undefined
  }
}

import type { AppEvents } from '../../appEvents.ts'
import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { COLOR_NAMES, COLORS } from '../../helpers/colors.ts'
import { formatDate, timeUntil, zoneAbbreviation } from '../../helpers/dates.ts'
import { durationText, elapsedTimeText } from '../../helpers/elapsedTime.ts'
import { isEmailValid } from '../../helpers/emailAddress.ts'
import { browser } from '../../platform/browser.ts'
import { clipboard } from '../../platform/clipboard.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { toasts, type Toast } from '../../platform/toasts.ts'
import { AccessibilityService } from './accessibilityService.ts'

const twoDigits = (value: number) => String(value).padStart(2, '0')

/** What every screen needs now and then. */
export class GeneralService extends Service {
  private readonly accessibility = service(AccessibilityService)
  private lastActiveTime?: Date
  /** Runs it as soon as no passcode lock covers the app. The start sets it. */
  whenUnlocked = (run: () => void) => run()

  readonly COLORS = COLORS
  readonly COLOR_NAMES = COLOR_NAMES
  readonly MILLISECONDS_IN_DAY = 86_400_000

  readonly getElapsedTimeDisplay = elapsedTimeText
  readonly getTimeDisplay = durationText
  readonly timeUntil = timeUntil
  readonly getDateZoneAbbr = zoneAbbreviation
  readonly isEmailValid = isEmailValid

  /**
   * Shows the text for a moment, at the top without a position, and says it to screen readers. It may quote the
   * member, so it waits until the passcode lock is open.
   */
  showToast(message: string, short = false, position?: 'center' | 'bottom', touchCallback?: () => void) {
    this.tell({ text: message, isShort: short, position: position ?? 'top', onTap: touchCallback })
  }

  /** What the phone has received, over whatever screen follows. */
  showMessage(message: string) {
    this.tell({ text: message, isShort: false, position: 'top', isFromOutside: true })
  }

  private tell(toast: Toast) {
    this.whenUnlocked(() => {
      this.accessibility.speak(toast.text)
      toasts.show(toast)
    })
  }

  /** Where the platform refuses, the member can do it by hand. */
  async copy(text: string) {
    if (!(await clipboard.copy(text))) clipboard.offer(text)
  }

  hideToast() {
    toasts.leaveScreen()
  }

  /** The key of the day in every record that is kept by day: the device's local day. */
  getDayString(date: Date | number) {
    const day = new Date(date)
    return `${day.getFullYear()}-${twoDigits(day.getMonth() + 1)}-${twoDigits(day.getDate())}`
  }

  getTodayString() {
    return this.getDayString(new Date())
  }

  getUTCDayString(date: Date | number) {
    const day = new Date(date)
    return `${day.getUTCFullYear()}-${twoDigits(day.getUTCMonth() + 1)}-${twoDigits(day.getUTCDate())}`
  }

  /** As the member's language writes it. */
  getDateDisplay(date: Date) {
    return formatDate(date, 'LL')
  }

  getMinuteDisplay(date: Date) {
    return formatDate(date, 'LT')
  }

  getDifferenceInDays(first: Date | number, second: Date | number) {
    return Math.floor(Math.abs(Number(first) - Number(second)) / this.MILLISECONDS_IN_DAY)
  }

  getCurrentYear() {
    return formatDate(Date.now(), 'YYYY')
  }

  setLastActiveTime() {
    this.lastActiveTime = new Date()
    plainStore.set('last_active_time', String(this.lastActiveTime))
  }

  /** A return counts as activity, however long the app was away. */
  retrieveLastActiveTime() {
    this.setLastActiveTime()
  }

  getLastActiveTime() {
    return this.lastActiveTime
  }

  clearLastActiveTime() {
    plainStore.remove('last_active_time')
  }

  optionsToQueryString(options: Record<string, unknown>) {
    return Object.entries(options)
      .map(([key, value]) => `${encodeURIComponent(key)}=${encodeURIComponent(String(value ?? ''))}`)
      .join('&')
  }

  openInAppBrowserURL(url: string, target = '_system') {
    if (target === '_system') browser.openOutside(url)
    else browser.openInApp(url)
  }

  /** For events named by pushes, links and cards: they reach the app's own events and nothing else. */
  broadcastEvent(name: string, data?: unknown) {
    broadcast(`event:${name}` as keyof AppEvents, data as never)
  }
}

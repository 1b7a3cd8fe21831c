import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { PushService } from '../../clientservices/core/pushService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { formatDate } from '../../helpers/dates.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { onPhone } from '../../platform/phone.ts'
import { reminders } from '../../platform/reminders.ts'
import { t } from '../../texts.ts'
import { PhiPreferences } from '../careTeam/phiPreferences.ts'
import { CommunityNotificationsSettingsCtrl } from './communityNotificationsSettingsCtrl.ts'

/** Everything else is a time of day. */
const TIMINGS = ['none', 'random', 'after7']

/** When the app may speak up, and whether it counts the days. */
export class NotificationCtrl extends ScreenCtrl {
  private readonly preferences = service(PreferencesService)
  readonly community = this.part(CommunityNotificationsSettingsCtrl)
  readonly phi = new PhiPreferences()
  /** The picker is open: nothing is saved yet. */
  private isPickingTime = false

  get hasCareTeam() {
    return service(CareTeamService).hasConnection()
  }

  get notificationChoice() {
    return this.customTime || this.isPickingTime ? 'custom' : this.timing
  }

  /** Such as 9:30 PM. */
  get customNotificationText() {
    return this.customTime && this.toTimeText(this.customTime)
  }

  async updateNotifications(timing: string) {
    await this.preferences.setUserPreference('notification_timing', timing)
    if (timing === 'none') return
    await service(PushService).registerNotifications()
    // The choice also holds for the member's other phones.
    if (onPhone && !(await reminders.areAllowed())) service(GeneralService).showToast(t('REMINDER_NOT_SET'))
  }

  /** Whoever closes the picker gets the time that it showed, unless there was one before. */
  async selectCustomNotificationTiming() {
    if (this.isPickingTime) return
    this.isPickingTime = true
    const now = new Date()
    let hasFailed = false
    const picked = await dateTimePicker.pick({
      mode: 'time',
      value: now,
      onFailure: () => (hasFailed = true),
    })
    this.isPickingTime = false
    const time = picked ?? (this.customTime || hasFailed ? undefined : now)
    if (!time) return
    const parts = [time.getHours(), time.getMinutes()]
    await this.updateNotifications(parts.map((part) => String(part).padStart(2, '0')).join(':'))
  }

  get receivesEmails() {
    return (this.preferences.getUserPreference('receive_emails') || 'true').toLowerCase() === 'true'
  }

  updateReceiveEmails(isOn: boolean) {
    return this.preferences.setUserPreference('receive_emails', isOn)
  }

  get showsStreak() {
    return (this.preferences.getUserPreference('disable_streak') || 'false') === 'false'
  }

  updateDisableStreak(isDisabled: boolean) {
    return this.preferences.setUserPreference('disable_streak', isDisabled)
  }

  private get timing() {
    return this.preferences.getUserPreference('notification_timing') || 'random'
  }

  private get customTime() {
    return TIMINGS.includes(this.timing) ? undefined : this.timing
  }

  /** What is no time shows as it stands. */
  private toTimeText(time: string) {
    const isTime = /^([01]\d|2[0-3]):[0-5]\d(:[0-5]\d)?$/.test(time)
    return isTime ? formatDate(`2000-01-01T${time}`, time.length > 5 ? 'LTS' : 'LT') : time
  }
}

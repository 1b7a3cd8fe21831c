import type { PreferenceKey } from '../../clientservices/account/preferenceKeys.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate, hasTwelveHours } from '../../helpers/dates.ts'

const USUAL_END = '8'
const USUAL_WINDOW = `22,${USUAL_END}`

/**
 * What the communities may tell the member, and when: a part of two screens. Each preference has a rule of its own
 * for what stands in it.
 */
export class CommunityNotificationsSettingsCtrl extends Controller {
  private readonly preferences = service(PreferencesService)
  readonly hours = Array.from({ length: 24 }, (_, hour) => String(hour))

  get communityNotification() {
    return (this.value('receive_community_notifications') || 'true').toLowerCase() === 'true'
  }

  get receiveReplies() {
    return (this.value('receive_replies') || 'true') === 'true'
  }

  get doNotDisturb() {
    return (this.value('notifications_dnd') || 'false') !== 'false'
  }

  get doNotDisturbStart() {
    return this.window[0]
  }

  get doNotDisturbEnd() {
    return this.window[1]
  }

  /** Such as 10 PM, or 22:00 where the clocks count on. */
  indexToTime(hour: string) {
    return formatDate(`2000-01-01T${hour.padStart(2, '0')}:00`, hasTwelveHours() ? 'h A' : 'LT')
  }

  updateCommunityNotifications(isOn: boolean) {
    return this.preferences.setUserPreference('receive_community_notifications', isOn)
  }

  updateReceiveReplies(isOn: boolean) {
    return this.preferences.setUserPreference('receive_replies', isOn)
  }

  updateDoNotDisturb(isOn: boolean) {
    return this.preferences.setUserPreference('notifications_dnd', isOn)
  }

  updateDoNotDisturbWindow(start = this.doNotDisturbStart, end = this.doNotDisturbEnd ?? USUAL_END) {
    return this.preferences.setUserPreference('notifications_dnd_window', `${start},${end}`)
  }

  private get window() {
    const window = this.value('notifications_dnd_window')
    return (!window || window === 'false' ? USUAL_WINDOW : window).split(',')
  }

  private value(key: PreferenceKey) {
    return this.preferences.getUserPreference(key)
  }
}

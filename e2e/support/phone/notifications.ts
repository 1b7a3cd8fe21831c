import type { LocalNotificationSchema, LocalNotificationsPlugin } from '@capacitor/local-notifications'
import type { PushNotificationsPlugin } from '@capacitor/push-notifications'
import type { Phone } from '../phone.ts'

interface Push {
  title?: string
  message?: string
  /** What the server sends beside the text: the `additionalData`. */
  extras?: Record<string, unknown>
}

/** What the phone shows above everything else: reminders that are due, and pushes. */
export class Notifications {
  allowed = true
  /** Reminders to come, by id. */
  readonly reminders = new Map<number, LocalNotificationSchema>()
  /** Those that have fired and were not tapped yet, by id. */
  readonly shown = new Map<number, LocalNotificationSchema>()
  /** Pushes that came while the app was away. */
  readonly waiting: Push[] = []
  /** Under this token pushes reach the phone; nothing before the app has registered. */
  token?: string
  private now = new Date()
  private readonly phone: Phone

  constructor(phone: Phone) {
    this.phone = phone
  }

  /** Lets the phone's own clock run on: what falls due fires, whether the app runs or not. */
  async waitUntil(time: Date) {
    for (const [id, reminder] of this.reminders) {
      const { at, on } = reminder.schedule ?? {}
      const due = at ? new Date(at) : this.next(on!)
      if (due > time) continue
      if (at) this.reminders.delete(id)
      this.shown.set(id, reminder)
      await this.phone.emit('LocalNotifications', 'localNotificationReceived', reminder)
    }
    this.now = time
  }

  /** Opens the app, like every tap: where that does not run, `startApp` follows. */
  async tapReminder(id: number) {
    const notification = this.shown.get(id)
    if (!notification) throw new Error(`No reminder ${id} shows`)
    this.shown.delete(id)
    const tap = { actionId: 'tap', notification }
    await this.phone.emit('LocalNotifications', 'localNotificationActionPerformed', tap, 'kept')
  }

  /** While the app is in front. */
  async receivePush(push: Push) {
    await this.phone.emit('PushNotifications', 'pushNotificationReceived', toNotification(push), 'kept')
  }

  /** One that came while the app was away or closed. `button` is one of those that iOS shows under it. */
  async tapPush(push: Push, button = 'tap') {
    const tap = { actionId: button, notification: toNotification(push) }
    await this.phone.emit('PushNotifications', 'pushNotificationActionPerformed', tap, 'kept')
  }

  private next({ hour = 0, minute = 0 }: { hour?: number; minute?: number }) {
    const next = new Date(this.now)
    next.setHours(hour, minute, 0, 0)
    if (next <= this.now) next.setDate(next.getDate() + 1)
    return next
  }
}

const toNotification = ({ title, message, extras = {} }: Push) => ({
  id: '1',
  title,
  body: message,
  data: extras,
})

export const notificationPlugins = (phone: Phone) => {
  const { notifications } = phone
  const { reminders, shown } = notifications
  /** As iOS does, with a number in place of the push's own id. */
  const listedPushes = () =>
    phone.platform === 'ios'
      ? notifications.waiting.map(({ title = '', message = '' }) => ({ id: -1, title, body: message }))
      : []
  const permission = () => (notifications.allowed ? 'granted' : 'denied')

  const LocalNotifications = {
    async schedule({ notifications: added }) {
      if (!notifications.allowed) throw new Error('Notifications are not enabled on this device.')
      for (const reminder of added) reminders.set(reminder.id, reminder)
      return { notifications: added }
    },
    getAll: async () => ({
      notifications: [...new Map([...shown, ...reminders]).values(), ...listedPushes()],
    }),
    cancel: async ({ notifications: ended }) => ended.forEach(({ id }) => reminders.delete(id)),
    removeDeliveredNotificationsById: async ({ ids }) => ids.forEach((id) => shown.delete(id)),
    checkExactNotificationSetting: async () => ({ exact_alarm: 'denied' }),
    registerActionTypes: async () => {},
  } satisfies Partial<LocalNotificationsPlugin>

  const PushNotifications = {
    requestPermissions: async () => ({ receive: permission() }),
    async register() {
      notifications.token ??= `token-${Math.random()}`
      await phone.emit('PushNotifications', 'registration', { value: notifications.token }, 'kept')
    },
    async removeAllDeliveredNotifications() {
      shown.clear()
      notifications.waiting.length = 0
    },
    async unregister() {
      notifications.token = undefined
    },
  } satisfies Partial<PushNotificationsPlugin>

  return { LocalNotifications, PushNotifications }
}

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
  /** What the member answers when the system asks. */
  willAllow = true
  /** Nothing before it has asked. Later, the phone's settings can change it. */
  allowed?: boolean
  /** Reminders to come, by id. */
  readonly reminders = new Map<number, LocalNotificationSchema>()
  /** Those that have fired and were not tapped yet, by id. */
  readonly shown = new Map<number, LocalNotificationSchema>()
  /** Pushes that came while the app was away. */
  readonly waiting: Push[] = []
  /** Under this token pushes reach the phone; nothing before the app has registered. */
  token?: string
  /** Daily ones that have fired since they were set. From then on, Android wakes nobody for them. */
  readonly late = new Set<number>()
  private now = new Date()
  private startedBy?: Parameters<Phone['emit']>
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
      else if (this.phone.platform === 'android') this.late.add(id)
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
    await this.tell('LocalNotifications', 'localNotificationActionPerformed', tap)
  }

  /** While the app is in front. */
  async receivePush(push: Push) {
    await this.phone.emit('PushNotifications', 'pushNotificationReceived', toNotification(push), 'kept')
  }

  /** One that came while the app was away or closed. `button` is one of those that iOS shows under it. */
  async tapPush(push: Push, button = 'tap') {
    const tap = { actionId: button, notification: toNotification(push) }
    await this.tell('PushNotifications', 'pushNotificationActionPerformed', tap)
  }

  /** Android tells of the same tap at every start that brings the app back from the list of open apps. */
  async tellStart() {
    if (this.startedBy) await this.phone.emit(...this.startedBy)
    if (this.phone.platform === 'ios') this.startedBy = undefined
  }

  /** The system asks once, and refuses by itself from then on. */
  async request() {
    const isAsked = this.allowed === undefined
    if (this.allowed || (this.phone.platform === 'ios' && !isAsked)) return
    this.allowed ??= this.willAllow
    await this.phone.showDialog()
  }

  private async tell(plugin: string, event: string, tap: object) {
    if (this.phone.isRunning) await this.phone.emit(plugin, event, tap, 'kept')
    else this.startedBy = [plugin, event, tap, 'kept']
  }

  private next({ hour = 0, minute = 0 }: { hour?: number; minute?: number }) {
    const next = new Date(this.now)
    next.setHours(hour, minute, 0, 0)
    if (next <= this.now) next.setDate(next.getDate() + 1)
    return next
  }
}

const toNotification = ({ title, message, extras = {} }: Push) => ({
  id: crypto.randomUUID(),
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
  const permission = () => {
    if (notifications.allowed === undefined) return 'prompt'
    return notifications.allowed ? 'granted' : 'denied'
  }

  const removeAllDeliveredNotifications = async () => {
    shown.clear()
    notifications.waiting.length = 0
  }

  const LocalNotifications = {
    checkPermissions: async () => ({ display: permission() }),
    async requestPermissions() {
      await notifications.request()
      return { display: permission() }
    },
    async schedule({ notifications: added }) {
      await notifications.request()
      if (!notifications.allowed) {
        // An iPhone answers before it has refused.
        if (phone.platform === 'ios') return { notifications: added }
        throw new Error('Notifications are not enabled on this device.')
      }
      for (const reminder of added) {
        reminders.set(reminder.id, reminder)
        // It replaces the one that shows, too.
        shown.delete(reminder.id)
        notifications.late.delete(reminder.id)
      }
      return { notifications: added }
    },
    getAll: async ({ state } = {}) => ({
      notifications:
        state === 'TRIGGERED'
          ? [...shown.values()]
          : [...new Map([...shown, ...reminders]).values(), ...listedPushes()],
    }),
    cancel: async ({ notifications: ended }) => ended.forEach(({ id }) => reminders.delete(id)),
    removeDeliveredNotificationsById: async ({ ids }) => ids.forEach((id) => shown.delete(id)),
    removeAllDeliveredNotifications,
    checkExactNotificationSetting: async () => ({ exact_alarm: 'denied' }),
    registerActionTypes: async () => {},
  } satisfies Partial<LocalNotificationsPlugin>

  const PushNotifications = {
    checkPermissions: async () => ({ receive: permission() }),
    async requestPermissions() {
      await notifications.request()
      return { receive: permission() }
    },
    async register() {
      notifications.token ??= `token-${Math.random()}`
      await phone.emit('PushNotifications', 'registration', { value: notifications.token }, 'kept')
    },
    removeAllDeliveredNotifications,
    async unregister() {
      notifications.token = undefined
    },
  } satisfies Partial<PushNotificationsPlugin>

  return { LocalNotifications, PushNotifications }
}

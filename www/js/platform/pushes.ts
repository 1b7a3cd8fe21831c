import { Capacitor } from '@capacitor/core'
import { LocalNotifications } from '@capacitor/local-notifications'
import { PushNotifications as plugin, type PushNotificationSchema } from '@capacitor/push-notifications'
import { reportCaught } from '../foundation/errors.ts'
import { mayNotify } from './notificationPermission.ts'
import { onPhone } from './phone.ts'
import { isRepeatedStart } from './repeatedStart.ts'

export interface Push {
  title?: string
  message?: string
  /** What the server has sent beside the text. Android makes texts of it all. */
  extras: Record<string, unknown>
}

export interface PushListener {
  /** Under this token the server reaches the phone. It can change at any time. */
  registered(token: string): void
  failed(reason: string): void
  /** While the app was in front. */
  arrived(push: Push): void
  /** Also the tap that has started the app. */
  tapped(push: Push): void
  /** One of the buttons that came with `register`. */
  pressed(button: string, push: Push): void
}

/** Shown under the pushes of one category, on iOS only. Opens the app. */
export interface PushButton {
  category: string
  id: string
  title: string
}

export interface Pushes {
  /** Once a run, before `register`. */
  listen(listener: PushListener): void
  /**
   * Asks for permission where nobody was asked yet. Answers whether pushes are allowed: then the token follows.
   * A browser has no pushes.
   */
  register(buttons?: PushButton[]): Promise<boolean>
  /** The token ends; `register` brings a new one. */
  unregister(): Promise<void>
  /** Takes what has arrived out of the phone's list of notifications. */
  removeDelivered(): void
  /** The one on an iPhone's icon. It goes only together with what has arrived; elsewhere, that stays. */
  clearNumber(): void
}

const isIPhone = Capacitor.getPlatform() === 'ios'

/** Android has it only in an app that was built with an account for pushes. */
const isThere = () => onPhone && Capacitor.isPluginAvailable('PushNotifications')

export const pushes: Pushes = {
  listen(listener) {
    if (!isThere()) return
    void plugin.addListener('registration', ({ value }) => listener.registered(value))
    void plugin.addListener('registrationError', ({ error }) => listener.failed(error))
    void plugin.addListener('pushNotificationReceived', (push) => listener.arrived(toPush(push)))
    void plugin.addListener('pushNotificationActionPerformed', ({ actionId, notification }) => {
      if (isRepeatedStart(`push ${notification.id}`)) return
      if (actionId === 'tap') listener.tapped(toPush(notification))
      else if (actionId !== 'dismiss') listener.pressed(actionId, toPush(notification))
    })
  },
  async register(buttons = []) {
    if (!isThere()) return false
    try {
      if (!(await mayNotify())) return false
      const types = buttons.map(({ category, id, title }) => ({
        id: category,
        actions: [{ id, title, foreground: true, destructive: true }],
      }))
      // Buttons belong to both kinds of notifications, and only this plugin can set them.
      if (types.length) await LocalNotifications.registerActionTypes({ types })
      await plugin.register()
      return true
    } catch (error) {
      reportCaught(error, 'The phone does not register for pushes')
      return false
    }
  },
  async unregister() {
    if (isThere()) await plugin.unregister()
  },
  removeDelivered() {
    // On an iPhone, this plugin does so only after it has registered.
    const remover = isIPhone ? LocalNotifications : plugin
    if (isThere()) void remover.removeAllDeliveredNotifications().catch(() => {})
  },
  clearNumber() {
    if (isIPhone) pushes.removeDelivered()
  },
}

function toPush({ title, body, data }: PushNotificationSchema): Push {
  return { title, message: body, extras: (data ?? {}) as Push['extras'] }
}

import { Capacitor } from '@capacitor/core'
import { LocalNotifications as plugin, type LocalNotificationSchema } from '@capacitor/local-notifications'
import { reportCaught } from '../foundation/errors.ts'
import { mayNotify } from './notificationPermission.ts'
import { onPhone } from './phone.ts'
import { isRepeatedStart } from './repeatedStart.ts'

/** A notification that the phone raises by itself. */
export interface Reminder {
  id: number
  title?: string
  text: string
  /** Every day at this time, or once. */
  trigger: { every: { hour: number; minute: number } } | { at: Date }
  data?: { type: string }
}

export interface Reminders {
  /** Without asking. */
  areAllowed(): Promise<boolean>
  /**
   * In place of one with the same id. Asks for permission where nobody was asked yet, and answers whether the
   * phone holds the reminder. A browser has none.
   */
  schedule(reminder: Reminder): Promise<boolean>
  /** Those to come, and those that have fired and still show. */
  all(): Promise<Reminder[]>
  cancel(id: number): Promise<void>
  /** With every return to the app: on Android, a daily one wakes the phone only the first time after it was set. */
  renew(): Promise<void>
  /** Also tells of the tap that has started the app. */
  onTap(listener: (reminder: Reminder) => void): void
}

export const reminders: Reminders = {
  areAllowed: async () => onPhone && (await plugin.checkPermissions()).display === 'granted',
  async schedule(reminder) {
    if (!onPhone) return false
    try {
      // An iPhone would say that it holds the reminder before it has refused it.
      if (!(await mayNotify())) return false
      await plugin.schedule({ notifications: [await toNotification(reminder)] })
      return true
    } catch (error) {
      reportCaught(error, 'The phone refused a reminder')
      return false
    }
  },
  all: async () => (onPhone ? (await plugin.getAll()).notifications.filter(isReminder).map(toReminder) : []),
  async cancel(id) {
    if (!onPhone) return
    await plugin.cancel({ notifications: [{ id }] })
    // One that still shows is not to come any more, and stays.
    await plugin.removeDeliveredNotificationsById({ ids: [id] })
  },
  renew: () =>
    renewThose((reminder, isShown) => {
      const lastTime = lastTimeOf(reminder)
      // What shows may be that of a day before, while today's is still to ring.
      const isOfLastTime = isShown && lastTime - reminder.setAt! <= DAY
      return isOfLastTime || Date.now() - lastTime > LATEST
    }),
  onTap(listener) {
    if (!onPhone) return
    void plugin.addListener('localNotificationActionPerformed', ({ actionId, notification }) => {
      if (actionId !== 'tap') return
      const reminder = toReminder(notification)
      // An iPhone never tells of a tap twice, and its daily reminder is set only once.
      if (isOnAndroid() && isRepeatedStart(`reminder ${reminder.id} ${reminder.setAt}`)) return
      listener(reminder)
      void renewThose(({ id }) => id === reminder.id)
    })
  },
}

/** As the phone holds it. Those of earlier versions do not tell when they were set. */
type HeldReminder = Reminder & { setAt?: number }
type DailyReminder = HeldReminder & { trigger: { every: { hour: number; minute: number } } }

const isOnAndroid = () => Capacitor.getPlatform() === 'android'
/** Android may ring so many milliseconds after the time. */
const LATEST = 3_600_000
const DAY = 24 * LATEST

/** Sets daily ones anew, which also takes away what still shows of them. */
async function renewThose(areDue: (reminder: DailyReminder, isShown: boolean) => boolean) {
  if (!isOnAndroid() || !(await reminders.areAllowed())) return
  const shown = (await plugin.getAll({ state: 'TRIGGERED' })).notifications.map(({ id }) => id)
  const due = (await reminders.all()).filter(
    (reminder) => isDaily(reminder) && areDue(reminder, shown.includes(reminder.id)),
  )
  if (due.length) await plugin.schedule({ notifications: await Promise.all(due.map(toNotification)) })
}

const isDaily = (reminder: HeldReminder): reminder is DailyReminder => 'every' in reminder.trigger

/** When it has rung, or should have. */
function lastTimeOf({ trigger }: DailyReminder) {
  const time = new Date()
  time.setHours(trigger.every.hour, trigger.every.minute, 0, 0)
  if (time.getTime() > Date.now()) time.setDate(time.getDate() - 1)
  return time.getTime()
}

async function toNotification(reminder: Reminder) {
  const { id, title = '', text, trigger } = reminder
  return {
    id,
    title,
    body: text,
    schedule: { ...('every' in trigger ? { on: trigger.every } : trigger), allowWhileIdle: true },
    isExactNotification: await canBeExact(),
    // Without it, an iPhone is silent.
    sound: 'default',
    smallIcon: 'notif',
    iconColor: '#2BC78E',
    foreground: true,
    // Android gives the time back in a form that no script can read.
    extra: JSON.stringify({ ...reminder, setAt: Date.now() } satisfies HeldReminder),
  }
}

/** Where Android does not allow it, asking for it would open the phone's settings. */
async function canBeExact() {
  const setting = await plugin.checkExactNotificationSetting().catch(() => undefined)
  return setting?.exact_alarm === 'granted'
}

/** iOS lists the pushes of its notification centre too. */
const isReminder = ({ extra }: LocalNotificationSchema) => typeof extra === 'string'

function toReminder({ extra }: LocalNotificationSchema) {
  const reminder = JSON.parse(extra as string) as HeldReminder
  if ('at' in reminder.trigger) reminder.trigger.at = new Date(reminder.trigger.at)
  return reminder
}

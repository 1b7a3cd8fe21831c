import { Reactive, service } from '../../foundation/reactive.ts'
import { inTurn } from '../../helpers/inTurn.ts'
import { t, type TextKey } from '../../texts.ts'
import { NotificationService } from '../core/notificationService.ts'
import type { Reminder } from '../core/reminder.ts'

export interface Reminded {
  /** Of its reminder on the phone. Null while it is off. */
  notificationId: number | null
  /** HH:mm */
  notificationTime: string
}

export interface ReminderKind {
  type: 'CALMING_REMINDER' | 'SLEEP_ROUTINE_REMINDER'
  title: TextKey
  text: TextKey
}

/** Lets the phone hold exactly the reminders of one kind that it is given. */
export class DailyReminders extends Reactive {
  private readonly notifications = service(NotificationService)
  private readonly oneByOne = inTurn(this.notifications.whenFirstScreenStands)
  private readonly kind: ReminderKind
  /** At the last update. The phone may forbid notifications; a browser has none. */
  isRefused = false

  constructor(kind: ReminderKind) {
    super()
    this.kind = kind
  }

  /** Never rejects: the next change tries again what the phone has refused. */
  async update(wanted: readonly Reminded[]) {
    await this.oneByOne(() => this.reconcile(wanted)).catch(() => {})
  }

  private async reconcile(wanted: readonly Reminded[]) {
    const all = await this.notifications.getAllReminders()
    const held = new Map(all.filter(({ data }) => data?.type === this.kind.type).map((one) => [one.id, one]))
    const reminders = wanted.map((item) => this.reminderOf(item))
    const missing = reminders.filter((reminder) => !isSame(held.get(reminder.id), reminder))
    const needless = [...held.keys()].filter((id) => !reminders.some((reminder) => reminder.id === id))
    const scheduled = missing.map((reminder) => this.notifications.scheduleReminder(reminder))
    await Promise.allSettled(needless.map((id) => this.notifications.cancelReminder(id)))
    this.isRefused = (await Promise.allSettled(scheduled)).some(({ status }) => status === 'rejected')
  }

  private reminderOf({ notificationId, notificationTime }: Reminded): Reminder {
    const [hour, minute] = notificationTime.split(':').map(Number) as [number, number]
    const { type, title, text } = this.kind
    return {
      id: notificationId!,
      title: t(title),
      text: t(text),
      trigger: { every: { hour, minute } },
      data: { type },
    }
  }
}

/** The texts do not count: one in the language of the day before is as good. */
const isSame = (held: Reminder | undefined, { trigger }: Reminder) =>
  JSON.stringify(held?.trigger) === JSON.stringify(trigger)

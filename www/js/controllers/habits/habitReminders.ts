import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { NotificationService } from '../../clientservices/core/notificationService.ts'
import { requirePhoneToRemind } from '../../clientservices/core/requirePhoneToRemind.ts'
import type { HabitAndValues } from '../../clientservices/habits/habit.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Reactive, service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { menu, type MenuChoice } from '../../overlays/menu.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { t } from '../../texts.ts'

/** How many habits fit on a page of the sheet. */
const PAGE = 5

interface DailyTime {
  hour: number
  minute: number
}

/** One reminder a day for each habit that the member wants to be reminded of. The phone keeps them. */
export class HabitReminders extends Reactive {
  private readonly analytics = service(AnalyticsService)
  private readonly general = service(GeneralService)
  private readonly habitTexts = service(HabitTexts)
  private readonly notifications = service(NotificationService)
  private readonly overlays = service(OverlayService)
  /** By habit id. */
  private times: Record<number, DailyTime> = {}

  async look(habits: HabitAndValues[]) {
    const times: Record<number, DailyTime> = {}
    await Promise.all(
      habits.map(async (habit) => {
        const trigger = (await this.notifications.queryForHabitReminder(habit))?.trigger
        if (trigger && 'every' in trigger) times[habit.id] = trigger.every
      }),
    )
    this.times = times
  }

  hasReminder({ id }: HabitAndValues) {
    return id in this.times
  }

  getReminderTimeDisplay({ id }: HabitAndValues) {
    const time = this.times[id]
    if (!time) return undefined
    const twoDigits = (value: number) => String(value).padStart(2, '0')
    // Without a zone: the phone reminds by its own clock.
    return formatDate(`2000-01-01T${twoDigits(time.hour)}:${twoDigits(time.minute)}`, 'LT')
  }

  /** All habits, a few at a time: a tap sets a reminder, or takes it away. */
  showDailyReminders(habits: HabitAndValues[], start = 0) {
    const choices: MenuChoice[] = habits.slice(start, start + PAGE).map((habit) => {
      const name = this.habitTexts.getHabitName(habit)
      const time = this.getReminderTimeDisplay(habit)
      return {
        text: time ? `${name} (${time})` : name,
        icon: time ? 'circle-minus' : 'plus',
        run: () => this.toggle(habit),
      }
    })
    const left = Math.min(habits.length - start - PAGE, PAGE)
    if (left > 0) {
      const run = () => void setTimeout(() => this.showDailyReminders(habits, start + PAGE))
      choices.push({ text: `${t('NEXT')} ${left}`, icon: 'arrow-right', run })
    }
    this.overlays.actionSheet.show({ titleText: t('SELECT_A_HABIT'), ...menu(choices) })
  }

  toggle(habit: HabitAndValues) {
    void (this.hasReminder(habit) ? this.cancelReminder(habit) : this.setReminder(habit))
  }

  async setReminder(habit: HabitAndValues) {
    if (!requirePhoneToRemind()) return
    const time = await dateTimePicker.pick({ mode: 'time', value: new Date() })
    if (!time) return
    try {
      await this.notifications.scheduleHabitReminder(habit, time)
    } catch {
      this.general.showToast(t('REMINDER_NOT_SET'))
      return
    }
    this.times[habit.id] = { hour: time.getHours(), minute: time.getMinutes() }
    this.general.showToast(t('REMINDER_SET'), true, 'bottom')
    this.analytics.eventTrack('scheduleHabitReminder', { category: 'habits' })
    this.analytics.logEvent('scheduleHabitReminder', { category: 'habits' }).catch(() => {})
  }

  async cancelReminder(habit: HabitAndValues) {
    this.analytics.eventTrack('cancelHabitReminder', { category: 'habits' })
    await this.notifications.cancelHabitReminder(habit)
    delete this.times[habit.id]
  }
}

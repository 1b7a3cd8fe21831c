import { Service } from '../../foundation/reactive.ts'
import { notAvailable } from './notAvailable.ts'
import type { Reminder } from './reminder.ts'

/** Local reminders and pushes. */
export class NotificationService extends Service {
  /** For a reminder whose tap has launched the app. */
  handleAppStartedFromReminder() {}

  /** For reminders that are tapped from now on. */
  attachReminderActivatedListener() {}

  /** In place of one with the same id. Rejects when the phone refuses it. */
  scheduleReminder(reminder: Reminder): Promise<Reminder>
  scheduleReminder() {
    return notAvailable()
  }

  /** Those that have fired stay until they are cancelled. */
  getAllReminders(): Promise<Reminder[]> {
    return Promise.resolve([])
  }

  queryForReminder(id: number): Promise<Reminder | undefined>
  queryForReminder() {
    return Promise.resolve(undefined)
  }

  cancelReminder(id: number): Promise<void>
  async cancelReminder() {}

  /** Free ones, of the range that the tool owns. Rejects when none is left. */
  getEmptyCalmingReminderId(): Promise<number> {
    return notAvailable()
  }

  getEmptySleepRoutineReminderId(): Promise<number> {
    return notAvailable()
  }

  /** Every day at the time of the date. */
  scheduleHabitReminder(habit: { id: number }, date: Date): Promise<Reminder>
  scheduleHabitReminder() {
    return notAvailable()
  }

  queryForHabitReminder(habit: { id: number }): Promise<Reminder | undefined>
  queryForHabitReminder() {
    return Promise.resolve(undefined)
  }

  cancelHabitReminder(habit: { id: number }): Promise<void>
  async cancelHabitReminder() {}

  scheduleRelaxReminder(date: Date): Promise<Reminder>
  scheduleRelaxReminder() {
    return notAvailable()
  }

  queryForRelaxReminder(): Promise<Reminder | undefined> {
    return Promise.resolve(undefined)
  }

  async cancelRelaxReminder() {}

  /** Two that invite a new member back who has left before the end of onboarding. */
  setOnboardingReminders() {}

  cancelOnboardingReminders() {}

  /** Asks for permission where the phone wants it, then tells the server where pushes go. Answers whether they can. */
  registerNotifications(): Promise<boolean> {
    return Promise.resolve(false)
  }

  /** Tells the server where the pushes of a new member go. */
  registerDevice() {}

  /** Raises the event that a push or link asks for, once the user context is there. */
  handleExternalLoadAction(action: { id: string; [detail: string]: unknown }): void
  handleExternalLoadAction() {}
}

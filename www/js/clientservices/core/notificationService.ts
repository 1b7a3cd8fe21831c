import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { marks } from '../../platform/plainStore.ts'
import { reminders } from '../../platform/reminders.ts'
import { t } from '../../texts.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import type { HabitAndValues } from '../habits/habit.ts'
import { HabitsService } from '../habits/habitsService.ts'
import { HabitTexts } from '../habits/habitTexts.ts'
import { Environment } from './environmentService.ts'
import type { Reminder } from './reminder.ts'
import { TokenService } from './tokenService.ts'
import { Turns } from './turns.ts'

const HABIT_ID_LOCAL_NOTIFICATION_BASE = 1000
const RELAX_REMINDER_ID = 2000
const FIRST_ONBOARDING_ID = 3000
const SECOND_ONBOARDING_ID = 4000
const CALMING_REMINDER_ID_BASE = 6000
const SLEEP_ROUTINE_REMINDER_ID_BASE = 7000
/** The highest of a range, counted from its base. */
const MAX_REMINDERS = 999
/** Stands from the deletion of an account until its session ends, or until the server shows that it is still there. */
const ENDING_ACCOUNT = 'endingAccount'

type NamedHabit = Pick<HabitAndValues, 'id' | 'name' | 'creatorId'>

/** What the phone reminds of by itself. Each kind owns an id or a range of ids: nobody keeps a list. */
export class NotificationService extends Service {
  private onboardingNotificationsSet = false
  /** The phone answers late: what is cancelled meanwhile must not be set after it. */
  private readonly invitations = new Turns()
  /** Called after the first screen: the reminders of tools need the language, and nobody waits for them. */
  letSchedule!: () => void
  readonly whenFirstScreenStands = new Promise<void>((resolve) => (this.letSchedule = resolve))

  /** For reminders that are tapped, also the one that has started the app. */
  attachReminderActivatedListener(whenOpen: (run: () => void) => void) {
    reminders.onTap((notification) => {
      const tap = { type: notification.data?.type, notification }
      whenOpen(() => broadcast('event:reminderActivated', tap))
    })
  }

  /** In place of one with the same id. Rejects when the phone refuses it. */
  async scheduleReminder(reminder: Reminder): Promise<Reminder> {
    if (!(await reminders.schedule(reminder))) throw undefined
    return reminder
  }

  /** Those that have fired stay until they are cancelled. */
  getAllReminders(): Promise<Reminder[]> {
    return reminders.all()
  }

  async queryForReminder(id: number): Promise<Reminder | undefined> {
    return (await reminders.all()).find((reminder) => reminder.id === id)
  }

  cancelReminder(id: number): Promise<void> {
    return reminders.cancel(id)
  }

  /**
   * It stays free only until something is scheduled under it: take one, schedule, then take the next. A browser
   * holds no reminders: what else has an id is told by `isTaken`.
   */
  async getEmptyReminderId(startingId = 0, isTaken: (id: number) => boolean = () => false) {
    const held = new Set((await reminders.all()).map(({ id }) => id))
    let id = startingId
    while (held.has(id) || isTaken(id)) id++
    return id
  }

  /** Free ones, of the range that the tool owns. Rejects when none is left. */
  getEmptyCalmingReminderId(isTaken?: (id: number) => boolean): Promise<number> {
    return this.getEmptyIdFrom(CALMING_REMINDER_ID_BASE, isTaken)
  }

  getEmptySleepRoutineReminderId(isTaken?: (id: number) => boolean): Promise<number> {
    return this.getEmptyIdFrom(SLEEP_ROUTINE_REMINDER_ID_BASE, isTaken)
  }

  /** Every day at the time of the date. */
  scheduleHabitReminder(habit: NamedHabit, date: Date): Promise<Reminder> {
    const text = t('HABIT_REMINDER_TEXT', { habit: service(HabitTexts).getHabitName(habit) })
    return this.scheduleReminder({ id: idOfHabit(habit), text, trigger: everyDayAt(date) })
  }

  queryForHabitReminder(habit: { id: number }): Promise<Reminder | undefined> {
    return this.queryForReminder(idOfHabit(habit))
  }

  cancelHabitReminder(habit: { id: number }): Promise<void> {
    return this.cancelReminder(idOfHabit(habit))
  }

  scheduleRelaxReminder(date: Date): Promise<Reminder> {
    const text = t('RELAX_REMINDER_TEXT')
    return this.scheduleReminder({ id: RELAX_REMINDER_ID, text, trigger: everyDayAt(date) })
  }

  queryForRelaxReminder(): Promise<Reminder | undefined> {
    return this.queryForReminder(RELAX_REMINDER_ID)
  }

  cancelRelaxReminder(): Promise<void> {
    return this.cancelReminder(RELAX_REMINDER_ID)
  }

  /**
   * The daily ones outlive a session. They are for the member who has set them, and for nobody who follows; and for
   * the habits that this member still has: one may have been removed on another phone.
   */
  async keepDailyRemindersOf(userId: number) {
    marks.remove(ENDING_ACCOUNT)
    const owner = marks.get('dailyRemindersOf')
    const habits = new Set(service(HabitsService).getAccountHabits().map(idOfHabit))
    const isRemoved = (id: number) => habits.size > 0 && isOfHabit(id) && !habits.has(id)
    const isOfAnother = (id: number) => id === RELAX_REMINDER_ID || isOfHabit(id)
    const isLeft = !owner || owner === String(userId) ? isRemoved : isOfAnother
    for (const { id } of await reminders.all()) if (isLeft(id)) await reminders.cancel(id)
    marks.set('dailyRemindersOf', String(userId))
  }

  /** The account is deleted, or may be: no answer has come. */
  expectEndOfAccount() {
    marks.set(ENDING_ACCOUNT, 'true')
  }

  /** After a mere sign-out all reminders stay. Without an account, nobody is left whom they could remind. */
  async followSignOut() {
    if (!marks.get(ENDING_ACCOUNT) || service(TokenService).hasToken()) return
    for (const { id } of await reminders.all()) await reminders.cancel(id)
    marks.remove(ENDING_ACCOUNT)
  }

  /** Two that invite a new member back who has left before the end of onboarding. */
  setOnboardingReminders() {
    return this.invitations.write(async () => {
      const first = await this.queryForReminder(FIRST_ONBOARDING_ID)
      if (first && 'at' in first.trigger && first.trigger.at.getTime() > Date.now()) return
      if (first) await this.cancelInvitations()
      if (this.onboardingNotificationsSet || service(PreferencesService).hasCompletedOnboarding()) return
      this.onboardingNotificationsSet = true
      const isDevelopment = service(Environment).isDevelopment()
      const scheduled = await Promise.allSettled([
        this.scheduleReminder({
          id: FIRST_ONBOARDING_ID,
          text: t('ONBOARDING_PROMPT_1'),
          trigger: { at: isDevelopment ? inMinutes(3) : inDays(1) },
        }),
        this.scheduleReminder({
          id: SECOND_ONBOARDING_ID,
          text: t('ONBOARDING_PROMPT_2'),
          trigger: { at: isDevelopment ? inMinutes(6) : inDays(4) },
        }),
      ])
      this.onboardingNotificationsSet = scheduled.some(({ status }) => status === 'fulfilled')
    })
  }

  cancelOnboardingReminders() {
    return this.invitations.write(() => this.cancelInvitations())
  }

  private async cancelInvitations() {
    this.onboardingNotificationsSet = false
    await this.cancelReminder(FIRST_ONBOARDING_ID)
    await this.cancelReminder(SECOND_ONBOARDING_ID)
  }

  private async getEmptyIdFrom(base: number, isTaken?: (id: number) => boolean) {
    const id = await this.getEmptyReminderId(base, isTaken)
    if (id > base + MAX_REMINDERS) throw new Error('Notification ids are out or range.')
    return id
  }
}

/** Habits with high ids would get those of other kinds. They keep to the ids below zero, which nobody else has. */
function idOfHabit({ id }: { id: number }) {
  const usual = HABIT_ID_LOCAL_NOTIFICATION_BASE + id
  const isOfOthers = usual >= RELAX_REMINDER_ID && usual <= SLEEP_ROUTINE_REMINDER_ID_BASE + MAX_REMINDERS
  return isOfOthers ? -usual : usual
}

const isOfHabit = (id: number) =>
  id < 0 ||
  (id >= HABIT_ID_LOCAL_NOTIFICATION_BASE && id < RELAX_REMINDER_ID) ||
  id > SLEEP_ROUTINE_REMINDER_ID_BASE + MAX_REMINDERS

function everyDayAt(date: Date) {
  return { every: { hour: date.getHours(), minute: date.getMinutes() } }
}

const inMinutes = (minutes: number) => new Date(Date.now() + minutes * 60_000)

/** At the same time of the day, also where the clocks change in between. */
function inDays(days: number) {
  const date = new Date()
  date.setDate(date.getDate() + days)
  return date
}

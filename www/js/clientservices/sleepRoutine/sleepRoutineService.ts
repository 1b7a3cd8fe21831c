import { ReminderTool, type ToolWithReminders } from '../toolkit/reminderTool.ts'
import type { SleepRoutine, SleepRoutineContext } from './sleepRoutine.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:sleepRoutineContextSet': SleepRoutineContext | null | undefined
    'event:sleepRoutineContextChanged': SleepRoutineContext | null | undefined
  }
}

const tool: ToolWithReminders = {
  context: 'sleepRoutineContext',
  items: 'routines',
  address: '/account/sleepRoutines',
  mainState: 'app.sleep-routines',
  wizardState: 'app.sleep-routine-wizard',
  wizardActivity: 'COMPLETED_ANXIETY_SLEEP_ROUTINE_WIZARD',
  waiting: 'sleepRoutinesToSync',
  reminder: {
    type: 'SLEEP_ROUTINE_REMINDER',
    title: 'SLEEP_ROUTINE_NOTIFICATION_TITLE',
    text: 'SLEEP_ROUTINE_NOTIFICATION_TEXT',
  },
}

/** How the member gets to sleep. */
export class SleepRoutineService extends ReminderTool<SleepRoutine, SleepRoutineContext> {
  readonly CONTEXT_SET_EVENT = 'event:sleepRoutineContextSet'
  readonly CONTEXT_CHANGED_EVENT = 'event:sleepRoutineContextChanged'

  protected defineTool() {
    return tool
  }

  setSleepRoutineContext(context?: SleepRoutineContext | null) {
    this.hold(context)
  }

  updateSleepRoutineContext() {
    return this.refetch()
  }

  hasRoutines() {
    return this.hasItems()
  }

  goToSleepRoutines() {
    return this.open()
  }

  protected hasActiveEntry({ categories }: SleepRoutine) {
    return categories.some(({ steps }) => steps.some(({ active }) => active))
  }

  protected findFreeId(isTaken: (id: number) => boolean) {
    return this.notifications.getEmptySleepRoutineReminderId(isTaken)
  }

  protected goToItem(id: number) {
    return this.navigation.navigate('app.sleep-routine', { id })
  }
}

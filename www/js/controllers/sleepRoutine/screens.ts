/*
 * Ties the state names of the sleep routine's screens to the views that draw them and the
 * controllers that run them. Each entry hands a Vue component and a controller class to
 * `screen()`; the classes are passed on as they are, and no controller is created in this table.
 * The list, the single routine and its form come first, then the walk through the evening up to
 * its end, then the wizard. All views and controllers are imported statically, so whoever imports
 * the table loads them with it.
 */
import SleepRoutineEnd from '../../../views/sleepRoutine/sleep-routine-end.vue'
import SleepRoutineLimitBadHabits from '../../../views/sleepRoutine/sleep-routine-limit-bad-habits.vue'
import SleepRoutineMakeTodoList from '../../../views/sleepRoutine/sleep-routine-make-todo-list.vue'
import SleepRoutinePrepRoom from '../../../views/sleepRoutine/sleep-routine-prep-room.vue'
import SleepRoutinePutAwayList from '../../../views/sleepRoutine/sleep-routine-put-away-list.vue'
import SleepRoutineSchedule from '../../../views/sleepRoutine/sleep-routine-schedule.vue'
import SleepRoutineStrategies from '../../../views/sleepRoutine/sleep-routine-strategies.vue'
import SleepRoutine from '../../../views/sleepRoutine/sleep-routine.vue'
import SleepRoutines from '../../../views/sleepRoutine/sleep-routines.vue'
import WizardChoiceStep from '../../../views/sleepRoutine/wizard-choice-step.vue'
import WizardCreateRoutine from '../../../views/sleepRoutine/wizard-create-routine.vue'
import WizardIntro from '../../../views/sleepRoutine/wizard-intro.vue'
import WizardPrepRoomStep from '../../../views/sleepRoutine/wizard-prep-room-step.vue'
import WizardReminderStep from '../../../views/sleepRoutine/wizard-reminder-step.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { SleepRoutineCtrl } from './sleepRoutineCtrl.ts'
import { SleepRoutineEndCtrl } from './sleepRoutineEndCtrl.ts'
import { SleepRoutineLimitBadHabitsCtrl } from './sleepRoutineLimitBadHabitsCtrl.ts'
import { SleepRoutineMakeTodoListCtrl } from './sleepRoutineMakeTodoListCtrl.ts'
import { SleepRoutinePrepareRoomCtrl } from './sleepRoutinePrepareRoomCtrl.ts'
import { SleepRoutinePutAwayListCtrl } from './sleepRoutinePutAwayListCtrl.ts'
import { SleepRoutineScheduleCtrl } from './sleepRoutineScheduleCtrl.ts'
import { SleepRoutinesCtrl } from './sleepRoutinesCtrl.ts'
import { SleepRoutineStrategiesCtrl } from './sleepRoutineStrategiesCtrl.ts'
import { SleepRoutineWizardCreateRoutineCtrl } from './sleepRoutineWizardCreateRoutineCtrl.ts'
import { SleepRoutineWizardCtrl } from './sleepRoutineWizardCtrl.ts'
import { SleepRoutineWizardPrepareRoomCtrl } from './sleepRoutineWizardPrepareRoomCtrl.ts'
import { SleepRoutineWizardPrepareSelfCtrl } from './sleepRoutineWizardPrepareSelfCtrl.ts'
import { SleepRoutineWizardReminderCtrl } from './sleepRoutineWizardReminderCtrl.ts'
import { SleepRoutineWizardStrategiesCtrl } from './sleepRoutineWizardStrategiesCtrl.ts'

/**
 * Views and controllers are not paired one to one. The new and the edit screen share both:
 * `SleepRoutineScheduleCtrl` edits a copy when a routine is among its parameters, starts from a
 * default one otherwise, and looks up a missing routine only under the name
 * `app.sleep-routine-edit`, so renaming that key means changing the controller too.
 * `WizardChoiceStep` serves two steps of the wizard, each with its own controller. `satisfies`
 * checks the table against `Screens` but keeps the exact type of each entry, which a type
 * annotation would widen.
 */
export const screens = {
  'app.sleep-routines': screen(SleepRoutines, SleepRoutinesCtrl),
  'app.sleep-routine': screen(SleepRoutine, SleepRoutineCtrl),
  'app.sleep-routine-new': screen(SleepRoutineSchedule, SleepRoutineScheduleCtrl),
  'app.sleep-routine-edit': screen(SleepRoutineSchedule, SleepRoutineScheduleCtrl),
  'app.sleep-routine-prep-room': screen(SleepRoutinePrepRoom, SleepRoutinePrepareRoomCtrl),
  'app.sleep-routine-limit-bad-habits': screen(SleepRoutineLimitBadHabits, SleepRoutineLimitBadHabitsCtrl),
  'app.sleep-routine-make-todo-list': screen(SleepRoutineMakeTodoList, SleepRoutineMakeTodoListCtrl),
  'app.sleep-routine-put-away-list': screen(SleepRoutinePutAwayList, SleepRoutinePutAwayListCtrl),
  'app.sleep-routine-strategies': screen(SleepRoutineStrategies, SleepRoutineStrategiesCtrl),
  'app.sleep-routine-end': screen(SleepRoutineEnd, SleepRoutineEndCtrl),
  'app.sleep-routine-wizard': screen(WizardIntro, SleepRoutineWizardCtrl),
  'app.wizard-reminder-step': screen(WizardReminderStep, SleepRoutineWizardReminderCtrl),
  'app.wizard-prep-room-step': screen(WizardPrepRoomStep, SleepRoutineWizardPrepareRoomCtrl),
  'app.wizard-prep-self-step': screen(WizardChoiceStep, SleepRoutineWizardPrepareSelfCtrl),
  'app.wizard-strategies-step': screen(WizardChoiceStep, SleepRoutineWizardStrategiesCtrl),
  'app.wizard-create-routine': screen(WizardCreateRoutine, SleepRoutineWizardCreateRoutineCtrl),
} satisfies Screens

/*
 * Binds the shared walk-through to the step 'MAKE_TODO_LIST' of 'PREPARE_MYSELF'.
 */
import { WalkThroughCtrl } from './walkThroughCtrl.ts'

export class SleepRoutineMakeTodoListCtrl extends WalkThroughCtrl {
  protected readonly SECTION_KEY = 'PREPARE_MYSELF'
  protected override readonly SECTION_STEP_KEY = 'MAKE_TODO_LIST'
}

/*
 * Binds the shared walk-through to the step 'LIMIT_BAD_HABITS' of 'PREPARE_MYSELF'.
 */
import { WalkThroughCtrl } from './walkThroughCtrl.ts'

export class SleepRoutineLimitBadHabitsCtrl extends WalkThroughCtrl {
  protected readonly SECTION_KEY = 'PREPARE_MYSELF'
  protected override readonly SECTION_STEP_KEY = 'LIMIT_BAD_HABITS'
}

import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import type { SleepRoutineContext } from './sleepRoutine.ts'

export class SleepRoutineService extends MemberService {
  private readonly navigation = service(NavigationService)
  sleepRoutineContext: SleepRoutineContext | null = this.stored('sleepRoutineContext', () => null)
  protected override readonly contextParts: ContextParts = {
    sleepRoutineContext: {
      form: { routines: [] },
      take: (routines) => this.setSleepRoutineContext(routines),
    },
  }

  setSleepRoutineContext(context?: SleepRoutineContext | null) {
    this.sleepRoutineContext = context ?? null
    this.store('sleepRoutineContext')
  }

  hasRoutines() {
    return (this.sleepRoutineContext?.routines.length ?? 0) > 0
  }

  goToSleepRoutines() {
    return this.navigation.navigate(this.hasRoutines() ? 'app.sleep-routines' : 'app.sleep-routine-wizard')
  }

  /** From a journey's day, whose activity is done when the tool has been set up already. */
  goToActivity() {
    const activity = 'COMPLETED_ANXIETY_SLEEP_ROUTINE_WIZARD'
    if (this.hasRoutines()) broadcast('request:checkPathProgressActivity', { activity })
    return this.goToSleepRoutines()
  }

  clear() {
    this.setSleepRoutineContext()
  }
}

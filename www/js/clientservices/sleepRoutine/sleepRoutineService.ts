import { MemberService } from '../core/memberService.ts'

export interface SleepRoutineContext {
  routines: unknown[]
}

export class SleepRoutineService extends MemberService {
  sleepRoutineContext: SleepRoutineContext | null = this.stored('sleepRoutineContext', () => null)

  setSleepRoutineContext(context?: SleepRoutineContext | null) {
    this.sleepRoutineContext = context ?? null
    this.store('sleepRoutineContext')
  }

  clear() {
    this.setSleepRoutineContext()
  }
}

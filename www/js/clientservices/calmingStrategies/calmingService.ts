import { MemberService } from '../core/memberService.ts'

export interface CalmingStrategiesContext {
  reminders: unknown[]
}

export class CalmingService extends MemberService {
  calmingStrategiesContext: CalmingStrategiesContext | null = this.stored(
    'calmingStrategiesContext',
    () => null,
  )

  setCalmingStrategiesContext(context?: CalmingStrategiesContext | null) {
    this.calmingStrategiesContext = context ?? null
    this.store('calmingStrategiesContext')
  }

  clear() {
    this.setCalmingStrategiesContext()
  }
}

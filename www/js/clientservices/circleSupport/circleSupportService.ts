import { MemberService } from '../core/memberService.ts'

export interface CircleOfSupportContext {
  supporters: unknown[]
}

export class CircleSupportService extends MemberService {
  circleOfSupportContext: CircleOfSupportContext | null = this.stored('circleOfSupportContext', () => null)

  setCircleOfSupportContext(context?: CircleOfSupportContext | null) {
    this.circleOfSupportContext = context ?? null
    this.store('circleOfSupportContext')
  }
}

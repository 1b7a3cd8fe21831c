import { MemberService } from '../core/memberService.ts'

export interface PendingAgreement {
  id: number
  openedAt?: number | null
}

export class AgreementsService extends MemberService {
  pendingAgreements: PendingAgreement[] = this.held('pendingAgreements', () => [])

  /** Asks the server which agreements of the member's organisations wait for an answer. */
  setPendingAgreements() {}
}

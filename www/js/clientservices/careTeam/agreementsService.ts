import { MemberService } from '../core/memberService.ts'
import { notBuiltYet } from '../core/notBuiltYet.ts'

/** An organisation that waits for the member's signature. */
export interface PendingAgreement {
  id: number
  organizationName?: string
  openedAt?: number | null
}

const NO_PENDING_AGREEMENTS = 'NO_PENDING_AGREEMENTS'

export class AgreementsService extends MemberService {
  pendingAgreements: PendingAgreement[] = this.held('pendingAgreements', () => [])

  /** Asks the server which agreements of the member's organisations wait for an answer. */
  setPendingAgreements() {}

  /**
   * Lets the member sign what is still open with the practitioner's organisation, and then has the server
   * connect them if that is asked for. Rejects when the member does not sign.
   */
  requestAgreementsConfirmation(
    _practitionerId: number,
    _organizationName: string,
    _shouldConnect = false,
  ): Promise<typeof NO_PENDING_AGREEMENTS | undefined> {
    return notBuiltYet()
  }

  /** There was nothing to sign: the caller has to connect the member itself. */
  shouldConnect(result?: string) {
    return result === NO_PENDING_AGREEMENTS
  }
}

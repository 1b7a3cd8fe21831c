import { MemberService, type ContextParts } from '../core/memberService.ts'
import { notAvailable } from '../core/notAvailable.ts'

/** An organisation that waits for the member's signature. */
export interface PendingAgreement {
  id: number
  organizationName?: string
  openedAt?: number | null
}

const NO_PENDING_AGREEMENTS = 'NO_PENDING_AGREEMENTS'

export class AgreementsService extends MemberService {
  pendingAgreements: PendingAgreement[] = this.held('pendingAgreements', () => [])
  protected override readonly contextParts: ContextParts = {
    accountUser: { take: () => this.setPendingAgreements() },
  }

  /** Asks the server which agreements of the member's organisations wait for an answer. */
  setPendingAgreements() {}

  /**
   * Lets the member sign what is still open with the practitioner's organisation, and then has the server
   * connect them if that is asked for. Rejects when the member does not sign.
   */
  requestAgreementsConfirmation(
    practitionerId: number,
    organizationName: string,
    shouldConnect?: boolean,
  ): Promise<typeof NO_PENDING_AGREEMENTS | undefined>
  requestAgreementsConfirmation() {
    return notAvailable()
  }

  /** There was nothing to sign: the caller has to connect the member itself. */
  shouldConnect(result?: string) {
    return result === NO_PENDING_AGREEMENTS
  }
}

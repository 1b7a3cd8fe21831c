import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import type { PendingOrganizationAgreements } from './agreement.ts'

/** Which of the member's organizations wait for a signature. `AgreementsService` lets the member sign. */
export class PendingAgreements extends MemberService {
  private readonly authHttp = service(AuthHttp)

  pendingAgreements: PendingOrganizationAgreements[] = this.held('pendingAgreements', () => [])
  protected override readonly contextParts: ContextParts = {
    accountUser: { take: () => this.setPendingAgreements() },
  }

  /** Asks the server. Without an answer the last one holds. */
  setPendingAgreements() {
    this.getPendingAgreements().then(
      (agreements) => (this.pendingAgreements = agreements),
      (error: unknown) => reportUnlessHttp(error, 'The pending agreements are not known'),
    )
  }

  getPendingAgreements() {
    return this.authHttp.getList<PendingOrganizationAgreements>('/accounts/agreements/organizations')
  }
}

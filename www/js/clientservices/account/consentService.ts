import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { RecentChanges } from '../memberSession/recentChanges.ts'
import type { ConsentContext } from '../memberSession/userContext.ts'
import { AccountService } from './accountService.ts'

/** What the member has agreed to. */
export class ConsentService extends MemberService {
  private readonly account = service(AccountService)
  private readonly authHttp = service(AuthHttp)

  consentContext?: ConsentContext = this.held('consentContext', () => undefined)
  private readonly given = new RecentChanges<ConsentContext['consents'][number]>()

  protected override readonly contextParts: ContextParts = {
    consentContext: { form: { consents: [] }, take: (context) => this.setConsentContext(context) },
  }

  setConsentContext(context?: ConsentContext) {
    this.consentContext = context && { ...context, consents: [...context.consents, ...this.given.latest] }
  }

  /** The member has not agreed to the terms of service in force. */
  shouldViewTerms() {
    return this.consentContext?.consents.length === 0
  }

  /** When it fails, the terms come back with the next user context. */
  async userAcceptTerms() {
    const consent = { userId: this.account.getUserId()!, consentType: 'TermsOfService', consentGiven: true }
    try {
      await this.authHttp.post('/account/consent', consent, { sets: 'consent to the terms' })
      this.given.note(consent)
      this.consentContext?.consents.push(consent)
    } catch (error) {
      reportCaught(error, 'consent error')
    }
  }
}

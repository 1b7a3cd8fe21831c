import { reportCaught } from '../../foundation/errors.ts'
import { AccountSecurity } from './deviceSecurity.ts'
import type { ConsentContext } from './userContext.ts'

/** What the member has agreed to. */
export abstract class AccountConsent extends AccountSecurity {
  consentContext?: ConsentContext

  setConsentContext(context?: ConsentContext) {
    this.consentContext = context
  }

  /** The member has not agreed to the terms of service in force. */
  shouldViewTerms() {
    return this.consentContext?.consents.length === 0
  }

  /** When it fails, the terms come back with the next user context. */
  async userAcceptTerms() {
    const consent = { userId: this.getUserId()!, consentType: 'TermsOfService', consentGiven: true }
    try {
      await this.authHttp.post('/account/consent', consent)
      this.consentContext?.consents.push(consent)
    } catch (error) {
      reportCaught(error, 'consent error')
    }
  }
}

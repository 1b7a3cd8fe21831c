import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import type { Agreement, AgreementsToSign, UserAgreementEntry } from './agreement.ts'
import { CareTeamService } from './careTeamService.ts'
import { connecting } from './connecting.ts'
import { agreementModal, agreementsModal } from './modals.ts'
import { PendingAgreements } from './pendingAgreements.ts'

const NO_PENDING_AGREEMENTS = 'NO_PENDING_AGREEMENTS'

/** What the member's organizations want signed before their people look after the member. */
export class AgreementsService extends Service {
  private readonly authHttp = service(AuthHttp)

  /**
   * Lets the member sign what is still open with the practitioner's organisation, and then has the server
   * connect them if that is asked for. Rejects when the member does not sign, or has changed their mind before there
   * was anything to read.
   */
  async requestAgreementsConfirmation(
    practitionerId: number,
    organizationName: string,
    shouldConnect?: boolean,
    inviteCode?: string,
    isWanted = () => true,
  ): Promise<typeof NO_PENDING_AGREEMENTS | undefined> {
    const agreements = await this.getUserPendingAgreements(practitionerId)
    if (!isWanted()) throw undefined
    if (!agreements?.length) return NO_PENDING_AGREEMENTS
    const request = { agreements, practitionerId, organizationName, shouldConnect, inviteCode }
    await this.showAgreementsModal(request)
    return undefined
  }

  /** There was nothing to sign: the caller has to connect the member itself. */
  shouldConnect(result?: string) {
    return result === NO_PENDING_AGREEMENTS
  }

  /** Lets the member sign what an organization asks of all its members. Rejects when they do not. */
  async showOrganisationPendingAgreements(organizationId: number, organizationName: string) {
    const address = `/accounts/agreements/organizations/${organizationId}`
    const { data: agreements } = await this.authHttp.get<Agreement[] | undefined>(address)
    // Signed on another phone.
    if (!agreements?.length) return
    await this.showAgreementsModal({
      agreements,
      organizationId,
      organizationName,
      shouldMarkAsViewed: true,
    })
  }

  async getUserPendingAgreements(practitionerId: number) {
    const params = { practitionerId }
    return (await this.authHttp.get<Agreement[] | undefined>('/accounts/agreements', { params })).data
  }

  /** Fulfilled when the server has the signature: nothing waits for it any more. */
  async showAgreementsModal(request: AgreementsToSign) {
    await agreementsModal.open(request)
    service(PendingAgreements).setPendingAgreements()
  }

  /** Fulfilled when the member agrees. */
  showAgreementModal(agreement: Agreement) {
    return agreementModal.open({ agreement })
  }

  /** An empty signature only marks them as opened. */
  saveUserAgreements(
    agreementIds: number[],
    signature: string,
    practitionerId: number | null = null,
    organizationId: number | null = null,
    connect = false,
    inviteCode = '',
  ) {
    const entries = agreementIds.map((agreementId): UserAgreementEntry => {
      return {
        agreementId,
        signature,
        practitionerId,
        organizationId,
        ...(connect && { connect }),
        ...(inviteCode && { inviteCode }),
      }
    })
    const request = (): Promise<unknown> => this.authHttp.post('/accounts/agreements', entries)
    if (!connect || practitionerId === null) return request()
    // Who is connected already says nothing about the signature.
    const isKnown = service(CareTeamService).isUserConnected({ id: practitionerId })
    return isKnown ? request() : connecting(practitionerId, request, (practitioner) => practitioner)
  }
}

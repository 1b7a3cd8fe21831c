import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { t } from '../../texts.ts'
import { AccountService } from '../account/accountService.ts'
import { insecureDeviceModal } from '../account/modals.ts'
import { ProfileService } from '../account/profileService.ts'
import { isStale } from '../core/httpReply.ts'
import { StorageService } from '../core/storageService.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Practitioner } from './careTeam.ts'
import { CareTeamService } from './careTeamService.ts'
import { connectModal, insecureEmailModal } from './modals.ts'
import { getConnectionName } from './practitionerTexts.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The member has decided what messages may say about their health. */
    'event:closedInsecureEmailModal': undefined
  }
}

/** Brings members together with their coaches and therapists, and apart again. */
export class ConnectionService extends Service {
  private readonly account = service(AccountService)
  private readonly careTeam = service(CareTeamService)
  private readonly overlays = service(OverlayService)

  get practitionerConnections() {
    return this.careTeam.connectionContext.practitioners ?? []
  }

  /**
   * Whether the phone keeps health information safe; otherwise the member is told what is missing. To be asked before
   * every new connection: with it, an insecure phone would sign them out.
   */
  async hasSecurePhone() {
    const isSecure = await service(StorageService)
      .isKeyguardSecure()
      .catch(() => false)
    if (!isSecure) void insecureDeviceModal.open()
    return isSecure
  }

  /** Lets the member connect by an invite code. */
  async showConnectModal() {
    if (await this.hasSecurePhone()) void connectModal.open()
  }

  /** What follows once the server has connected the member. Fulfilled when they can go on. */
  async completeConnection(practitioner: Practitioner, showContinueButton = false) {
    service(ProfileService).markAsPHIAccount()
    broadcast('event:userContextRefreshRequest')
    await this.askAboutMessages(practitioner, showContinueButton)
  }

  /** Only with the first connection to an organization. */
  async askAboutMessages({ id, organization }: Practitioner, showContinueButton: boolean) {
    if (organization && this.shouldShowInsecureEmailModal(id, organization.id))
      await this.showInsecureEmailModal({ connectionName: organization.organizationName }, showContinueButton)
  }

  /** Nobody else of the organization is connected: it is the first time that its messages can come. */
  shouldShowInsecureEmailModal(practitionerId: number, organizationId: number) {
    return !this.practitionerConnections.some(
      (other) => String(other.id) !== String(practitionerId) && other.organizationId === organizationId,
    )
  }

  /**
   * Lets the member choose what e-mails and pushes may say. Fulfilled when they have, rejected when they sign out
   * meanwhile. Continue: something follows.
   */
  async showInsecureEmailModal({ connectionName = '' } = {}, showContinueButton = false) {
    await insecureEmailModal.open({ connectionName, showContinueButton }).catch(() => {})
    if (!this.account.isLoggedIn()) return Promise.reject()
  }

  /**
   * Asks first. With the last practitioner of an organization goes the organization itself, and the member is signed
   * out, unless it pays for the account.
   */
  async disconnectPractitioner(practitioner: Practitioner) {
    const leavesOrganization = this.isOrgDisconnectRequired(practitioner)
    if (!(await this.confirmDisconnectPractitioner(practitioner, leavesOrganization))) return
    let isDisconnected = false
    try {
      const leaving = this.careTeam.disconnectPractitioner(practitioner.id, leavesOrganization)
      await this.overlays.loading.showForPromise(leaving)
      this.careTeam.removePractitioner(practitioner.id)
      isDisconnected = true
    } catch (error) {
      if (isStale(error)) return
      await tellFailure(error, t('DISCONNECT_PRACTITIONER_ERROR'))
    }
    await this.overlays.closeAllModals()
    if (isDisconnected && leavesOrganization) broadcast('event:orgDisconnected')
    broadcast('event:userContextRefreshRequest')
  }

  private isOrgDisconnectRequired(practitioner: Practitioner) {
    const { sponsorOrganizationId } = this.account.getAccountUser().account ?? {}
    return (
      practitioner.organizationId !== undefined &&
      this.careTeam.isLastConnectedPractitionerFromOrg(practitioner) &&
      sponsorOrganizationId !== practitioner.organizationId
    )
  }

  private confirmDisconnectPractitioner(practitioner: Practitioner, leavesOrganization: boolean) {
    const paragraphs = [t(practitioner.coach ? 'DISCONNECT_COACH_POPUP' : 'DISCONNECT_PRACTITIONER_POPUP')]
    if (leavesOrganization) {
      const organizationName = escapeMarkup(getConnectionName(practitioner))
      paragraphs.push(t('DISCONNECT_ORGANIZATION_MESSAGE', { organizationName }))
    }
    const question = paragraphs.map((text) => `<p>${text}</p>`).join('<br>')
    return this.overlays.confirmDeletion(question, 'DISCONNECT')
  }
}

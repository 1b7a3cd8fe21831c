import { AgreementsService } from '../../clientservices/careTeam/agreementsService.ts'
import type { Practitioner } from '../../clientservices/careTeam/careTeam.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { ConnectionService } from '../../clientservices/careTeam/connectionService.ts'
import { getConnectionName, practitionerName } from '../../clientservices/careTeam/practitionerTexts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import type { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { broadcast } from '../../foundation/events.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { Loading } from '../../overlays/loading.ts'
import { t } from '../../texts.ts'

/** Connects the member with whoever gave them an invite code. */
export class ConnectModalCtrl extends ModalCtrl {
  private readonly agreements = service(AgreementsService)
  private readonly careTeam = service(CareTeamService)

  readonly practitionerData = { inviteCode: '' }
  isConnecting = false

  /** Whatever goes wrong, the window stays open with the code. */
  async connectToPractitioner() {
    if (this.isConnecting) return
    this.isConnecting = true
    try {
      const practitioner = await this.connectByCode(this.practitionerData.inviteCode)
      if (!practitioner) return
      this.modalInstance.close()
      // Ends with a sign-out.
      this.introduce(practitioner).catch(() => {})
    } catch (error) {
      this.onGetPractitionerInviteFail(error as HttpFailure)
    } finally {
      this.isConnecting = false
    }
  }

  closeConnectModal() {
    this.modalInstance.dismiss()
  }

  /** Answers nobody when the member does not want to go on. */
  private async connectByCode(inviteCode: string): Promise<Practitioner | undefined> {
    const { data: practitioner } = await this.careTeam.getPractitionerInvite(inviteCode)
    if (this.hasEnded) return undefined
    const { id } = practitioner
    const isWanted = () => !this.hasEnded
    const answer = await this.agreements
      .requestAgreementsConfirmation(id, getConnectionName(practitioner), true, inviteCode, isWanted)
      .catch((error: unknown) => {
        tellFailure(error, t('CONNECT_PRACTITIONER_ERROR'))
        return 'not signed' as const
      })
    if (answer === 'not signed') return undefined
    // With the signature, the server has connected them.
    if (!this.agreements.shouldConnect(answer)) return practitioner

    const { data } = await service(Loading).showForPromise(
      this.careTeam.connectToPractitionerByCode(inviteCode, id),
    )
    const [connected] = data
    if (!connected) throw new Error('The reply names nobody')
    return connected
  }

  private async introduce(practitioner: Practitioner) {
    this.careTeam.addPractitioner(practitioner)
    await service(ConnectionService).completeConnection(practitioner)
    // New people stand at the top of the care team.
    service(RouterService).stage.scrollToTop()
    const name = practitionerName(practitioner)
    service(GeneralService).showToast(t('CONNECTED_WITH_PRACTITIONER', { name }))
  }

  private onGetPractitionerInviteFail(error: HttpFailure) {
    const key =
      error.status === 404
        ? 'CONNECT_PRACTITIONER_INVALID_CODE'
        : error.status === 409
          ? 'CONNECT_TO_PRACTITIONER_CONFLICT'
          : 'CONNECT_PRACTITIONER_ERROR'
    // Connected on another phone: this one does not show it yet.
    if (error.status === 409) broadcast('event:userContextRefreshRequest')
    tellFailure(error, t(key))
  }
}

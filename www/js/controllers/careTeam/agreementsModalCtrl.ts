import type { Agreement, AgreementsToSign } from '../../clientservices/careTeam/agreement.ts'
import { AgreementsService } from '../../clientservices/careTeam/agreementsService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { Loading } from '../../overlays/loading.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** The member agrees to each text and signs all of them with their name. */
export class AgreementsModalCtrl extends ModalCtrl<AgreementsToSign> {
  private readonly agreementsService = service(AgreementsService)
  readonly agreements = this.modalInstance.data.agreements
  readonly organizationName = this.modalInstance.data.organizationName

  /** By the ids of the agreements. */
  readonly isAgreed: Partial<Record<number, boolean>> = {}
  readonly agreementFormData = { signature: '' }

  constructor(instance: ModalInstance<AgreementsToSign>) {
    super(instance)
    if (this.modalInstance.data.shouldMarkAsViewed) this.markAsViewed()
  }

  get isComplete() {
    return (
      this.agreements.every(({ id }) => this.isAgreed[id]) && this.agreementFormData.signature.trim() !== ''
    )
  }

  async readMore(agreement: Agreement) {
    // Left by the way back, it stays as it was.
    await this.agreementsService.showAgreementModal(agreement).then(
      () => (this.isAgreed[agreement.id] = true),
      () => {},
    )
  }

  /** After a failure everything stands as it was entered. */
  async sign() {
    if (!this.isComplete || !requireNetwork('GENERIC_OFFLINE_ERROR')) return
    try {
      await service(Loading).showForPromise(this.save(this.agreementFormData.signature.trim()))
      this.modalInstance.close()
    } catch (error) {
      tellFailure(error, t('AGREEMENTS_NOT_SIGNED'))
    }
  }

  close() {
    this.modalInstance.dismiss()
  }

  private markAsViewed() {
    this.save('').catch((error: unknown) =>
      reportUnlessHttp(error, 'The agreements are not marked as opened'),
    )
  }

  private save(signature: string) {
    const { agreements, practitionerId, organizationId, shouldConnect, inviteCode } = this.modalInstance.data
    const ids = agreements.map(({ id }) => id)
    const isSigning = signature !== ''
    return this.agreementsService.saveUserAgreements(
      ids,
      signature,
      practitionerId,
      organizationId,
      isSigning && shouldConnect,
      isSigning ? inviteCode : undefined,
    )
  }
}

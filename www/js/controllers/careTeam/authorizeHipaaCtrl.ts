import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import {
  HipaaAuthorizations,
  type HipaaOutcome,
  type HipaaQuestion,
} from '../../clientservices/careTeam/hipaaAuthorizations.ts'
import { errorText } from '../../clientservices/core/errorText.ts'
import { isNotFound } from '../../clientservices/core/httpReply.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { broadcast } from '../../foundation/events.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

const SHORTEST_NAME = 2

/** The member allows an organisation something by their name, or refuses it. */
export class AuthorizeHipaaCtrl extends ModalCtrl<HipaaQuestion, HipaaOutcome> {
  private readonly authorizations = service(HipaaAuthorizations)
  readonly authorization
  readonly isConsentOnly
  fullName = ''
  nameError = false
  busy = false
  error?: string | undefined

  constructor(instance: ModalInstance<HipaaQuestion, HipaaOutcome>) {
    super(instance)
    this.authorization = instance.data.authorization
    this.isConsentOnly = this.authorization.authorizationType === 'CONSENT_ONLY'
  }

  async authorize() {
    if (!this.hasName()) return
    const { id } = this.authorization
    await this.send(this.authorizations.authorizeHIPAA(id, this.fullName), 'authorized')
  }

  async deny() {
    if (this.isConsentOnly) {
      broadcast('event:hipaaModalCanceled')
      return this.modalInstance.dismiss()
    }
    if (!this.hasName()) return
    if (!(await service(OverlayService).confirmDeletion(t('DENY_HIPAA_CONFIRM'), 'DELETE_MY_DATA'))) return
    await this.send(service(CareTeamService).denyHIPAA(this.authorization.id, this.fullName), 'denied')
  }

  private hasName() {
    this.nameError = this.fullName.length < SHORTEST_NAME
    return !this.nameError
  }

  private async send(request: Promise<unknown>, status: HipaaOutcome['status']) {
    this.busy = true
    this.error = undefined
    try {
      await request
      this.authorizations.note(this.authorization.id, {
        [status === 'denied' ? 'deniedAt' : 'authorizedAt']: Date.now(),
      })
      this.modalInstance.close({ status })
      void this.authorizations.follow(this.authorization, { status })
    } catch (error) {
      this.modalInstance.data.onFailure(error)
      if (isNotFound(error)) this.modalInstance.dismiss()
      else this.error = errorText(error)
    } finally {
      this.busy = false
    }
  }
}

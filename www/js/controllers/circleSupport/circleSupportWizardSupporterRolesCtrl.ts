import type { StateParams } from '../../app.routes.ts'
import { wizardCompletedModal } from '../../clientservices/circleSupport/wizardCompletedModal.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { SupporterRolesCtrl } from './supporterRolesCtrl.ts'

/** How does each of them help? With the last answer all are saved. */
export class CircleSupportWizardSupporterRolesCtrl extends SupporterRolesCtrl<
  StateParams['app.wizard-supporter-roles']
> {
  private readonly drafts = service(Drafts)
  private readonly overlays = service(OverlayService)
  /** After a reload, those that were kept. */
  private readonly supporters = this.state.params.supporters ?? this.drafts.get('newSupporters') ?? []
  private readonly index = this.supporters.findIndex(
    ({ routeId }) => routeId === Number(this.state.params.supporterRouteId),
  )
  readonly supporter = this.supporters[this.index]

  override choose(chosen: readonly { id: number }[]) {
    super.choose(chosen)
    this.drafts.keep('newSupporters', this.supporters)
  }

  async save() {
    const next = this.supporters[this.index + 1]
    if (next) return this.circle.goToWizardSupporterSetRoles(next.routeId!, this.supporters)
    try {
      await this.overlays.loading.showForPromise(this.circle.postSupporters(this.supporters))
      this.circle.markWizardActivityCompleted()
    } catch (error) {
      // All is still there to try again. The server knows those that it has taken.
      const isOne = this.supporters.length === 1
      const text = t(isOne ? 'CIRCLE_SUPPORT_ONE_CREATE_ERROR' : 'CIRCLE_SUPPORT_SPONSOR_CREATE_ERROR')
      return tellFailure(error, text)
    }
    await wizardCompletedModal.open(this.supporters, this.roles)
    this.circle.exitWizard()
  }
}

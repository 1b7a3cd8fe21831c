import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { SupporterNamesCtrl } from './supporterNamesCtrl.ts'

/** Another name for somebody in the circle. */
export class CircleSupportSupporterEditNameCtrl extends SupporterNamesCtrl {
  readonly texts = {
    title: 'EDIT_NAME',
    heading: 'CIRCLE_OF_SUPPORT_SUPPORTER_NAME_HEADING',
    submit: 'SAVE',
  } as const
  private readonly id = Number(this.state.params.id)
  private readonly nameBefore = this.circle.getSupporterById(this.id)?.name
  readonly supporters = [{ name: this.nameBefore ?? '' }]

  override beforeEnter() {
    if (this.nameBefore === undefined) void this.circle.goToCircleSupport({ replace: true })
  }

  override get canSubmit() {
    return super.canSubmit && this.supporters[0]!.name !== this.nameBefore
  }

  async submit() {
    if (!this.canSubmit) return
    try {
      await this.circle.updateSupporterName(this.id, this.supporters[0]!.name)
      service(NavigationService).goBackOr('app.supporter-edit', { id: this.id })
    } catch {
      // The member has been told, and can try again.
    }
  }
}

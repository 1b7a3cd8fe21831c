import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { nameError, type NameScreen } from './supporterName.ts'

/** Another name for somebody in the circle. */
export class CircleSupportSupporterEditNameCtrl extends ScreenCtrl implements NameScreen {
  private readonly circle = service(CircleSupportService)
  readonly title = 'EDIT_NAME'
  readonly submitText = 'SAVE'
  private readonly id = Number(this.state.params.id)
  private readonly nameBefore = this.circle.getSupporterById(this.id)?.name
  name = this.nameBefore ?? ''

  override beforeEnter() {
    if (this.nameBefore === undefined) void this.circle.goToCircleSupport({ replace: true })
  }

  get canSubmit() {
    return !nameError(this.name) && this.name !== this.nameBefore
  }

  async submit() {
    if (!this.canSubmit) return
    try {
      await this.circle.updateSupporterName(this.id, this.name)
      service(NavigationService).goBackOr('app.supporter-edit', { id: this.id })
    } catch {
      // The member has been told, and can try again.
    }
  }
}

import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { newSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { nameError, type NameScreen } from './supporterName.ts'

/** Who is to come into the circle? */
export class CircleSupportSupporterNameCtrl extends ScreenCtrl implements NameScreen {
  readonly title = 'ADD_SUPPORT'
  readonly submitText = 'NEXT'
  /** First those whom the wizard could not add. */
  private readonly supporter =
    service(Drafts)
      .get('newSupporters')
      ?.find(({ name }) => name) ?? newSupporter()
  name = this.supporter.name

  get canSubmit() {
    return !nameError(this.name)
  }

  submit() {
    const supporter = { ...this.supporter, name: this.name }
    if (this.canSubmit) void service(CircleSupportService).goToSupporterSetRoles(supporter)
  }
}

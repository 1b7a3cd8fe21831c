import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { newSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { nameError, type NameScreen } from './supporterName.ts'

/** Who is to come into the circle? */
export class CircleSupportSupporterNameCtrl extends ScreenCtrl implements NameScreen {
  readonly title = 'ADD_SUPPORT'
  readonly submitText = 'NEXT'
  name = ''

  get canSubmit() {
    return !nameError(this.name)
  }

  submit() {
    if (this.canSubmit) void service(CircleSupportService).goToSupporterSetRoles(newSupporter(this.name))
  }
}

import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Says what the circle is for. */
export class CircleSupportWizardCtrl extends ScreenCtrl {
  start() {
    void service(CircleSupportService).goToWizardSupporterSetNames()
  }
}

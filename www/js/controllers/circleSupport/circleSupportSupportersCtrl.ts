import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** The people around the member. */
export class CircleSupportSupportersCtrl extends ScreenCtrl {
  private readonly circle = service(CircleSupportService)
  readonly supporters = this.derived(() => this.circle.getSupporters())

  edit(id: number) {
    void this.circle.goToSupporterEdit(id)
  }

  add() {
    void this.circle.goToSupporterSetName()
  }
}

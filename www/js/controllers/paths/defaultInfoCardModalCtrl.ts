import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

/** Plain cards: a text and a button each. The last one completes the activity. */
export class DefaultInfoCardModalCtrl extends ModalCtrl<PathDayActivity> {
  private readonly activity = this.modalInstance.data
  readonly data = this.activity.infoCards ?? []
  activeIndex = 0

  get card() {
    return this.data[this.activeIndex]
  }

  nextCard(index: number) {
    if (index < this.data.length - 1) {
      this.activeIndex = index + 1
      return
    }
    service(PathCompletion).finishActivity(this.activity)
    this.close()
  }

  close() {
    this.modalInstance.close()
  }
}

import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { service } from '../../foundation/reactive.ts'
import { CardModalCtrl } from './cardModalCtrl.ts'
import { InfoCardStepper } from './infoCardStepper.ts'

/** An activity to listen to, on cards. Going on from the last one completes it. */
export class AudioActivityModalCtrl extends CardModalCtrl<PathDayActivity, { completed: boolean }> {
  readonly cards = new InfoCardStepper(this, { activity: this.modalInstance.data, asksBeforeBack: true })

  onFirstStepBack() {
    this.modalInstance.close({ completed: this.cards.activityJustCompleted })
  }

  onLastStepNext() {
    const { pathId, pathDayId, id } = this.modalInstance.data
    void service(PathCompletion).completePathActivity(pathId, pathDayId, id)
    this.modalInstance.close({ completed: true })
  }
}

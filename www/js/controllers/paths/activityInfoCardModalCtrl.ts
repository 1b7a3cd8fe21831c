import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { service } from '../../foundation/reactive.ts'
import { CardModalCtrl } from './cardModalCtrl.ts'
import { InfoCardStepper } from './infoCardStepper.ts'

/** The cards before a video or another tool, which completes the activity, unless its transcript does. */
export class ActivityInfoCardModalCtrl extends CardModalCtrl<PathDayActivity> {
  private readonly activity = this.modalInstance.data
  readonly cards = new InfoCardStepper(this, { activity: this.activity })

  onFirstStepBack() {
    if (this.cards.activityJustCompleted) service(PathCompletion).checkLastPathDayActivity(this.activity)
    this.modalInstance.dismiss()
  }

  onLastStepNext() {
    // Whoever has read the transcript needs no video any more.
    if (this.cards.activityJustCompleted) this.onFirstStepBack()
    else this.modalInstance.close()
  }
}

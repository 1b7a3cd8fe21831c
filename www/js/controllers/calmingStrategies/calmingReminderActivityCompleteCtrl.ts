import type { CalmingActivity } from '../../clientservices/calmingStrategies/calmingReminder.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'

/** What the member can do now, without the app. */
export class CalmingReminderActivityCompleteCtrl extends ModalCtrl<CalmingActivity> {
  readonly text = this.modalInstance.data.activityText
  readonly imageUrl = this.modalInstance.data.imageUrl

  close() {
    this.modalInstance.close()
  }
}

import { TherapyService } from '../../clientservices/therapy/therapyService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { browser } from '../../platform/browser.ts'

/** Help for members who need more than video sessions, and sooner. */
export class TherapyAssessResourceCtrl extends ScreenCtrl {
  openUrl(address: string) {
    browser.openOutside(address)
  }

  close() {
    service(TherapyService).upgradeModal.dismiss()
  }
}

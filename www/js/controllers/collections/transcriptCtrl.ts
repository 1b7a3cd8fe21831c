import { DoneService } from '../../clientservices/activities/doneService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** What a sound or a film of a collection says, to read. */
export class TranscriptCtrl extends ScreenCtrl {
  readonly title = String(this.state.params.title ?? '')
  readonly text = String(this.state.params.text ?? '')

  goBack() {
    service(NavigationService).goBack()
  }

  /** Only this counts as read. */
  onDone() {
    service(DoneService).done({})
    const { doneCallback } = this.state.params
    if (typeof doneCallback === 'function') doneCallback()
    else this.goBack()
  }
}

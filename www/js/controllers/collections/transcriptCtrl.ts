import { CollectionItemService } from '../../clientservices/activities/collectionItemService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** What a sound or a film of a collection says, to read. */
export class TranscriptCtrl extends ScreenCtrl {
  private readonly items = service(CollectionItemService)
  readonly title = String(this.state.params.title ?? '')
  readonly text = String(this.state.params.text ?? '')

  goBack() {
    service(NavigationService).goBack()
  }

  /** Only this counts as read. */
  onDone() {
    this.items.completeExternalCollectionActivity()
    const { doneCallback } = this.state.params
    if (typeof doneCallback === 'function') doneCallback()
    else this.goBack()
  }
}

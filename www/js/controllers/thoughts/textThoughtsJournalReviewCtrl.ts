import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** A written journal entry, to read only. Links lead here. */
export class TextThoughtsJournalReviewCtrl extends ScreenCtrl {
  private readonly thought = service(AudioService).getThought(String(this.state.params.thoughtId))
  readonly title = this.thought?.title
  readonly text = this.thought?.recordings.journal?.notes
}

import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Before the spoken thought is answered. */
export class RethinkAnalyzeHelpCtrl extends HelpCtrl {
  confirm() {
    // After a restart here, only the address still knows it.
    const thoughtId = service(AudioService).getActiveThoughtId() ?? this.state.params.thoughtId
    this.goOn('completed_rethink_intro_analyze', 'app.rethink-analyze', { thoughtId })
  }
}

import { AccountService } from '../../clientservices/account/accountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Before the spoken thought is answered. */
export class RethinkAnalyzeHelpCtrl extends HelpCtrl {
  confirm() {
    service(AccountService).setUserPreference('completed_rethink_intro_analyze', 'true')
    // After a restart here, only the address still knows it.
    const thoughtId = service(AudioService).getActiveThoughtId() ?? this.state.params.thoughtId
    void service(NavigationService).navigate('app.rethink-analyze', { thoughtId }, { replace: true })
  }
}

import { AccountService } from '../../clientservices/account/accountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Before the member listens to the spoken thought. */
export class RethinkReplayHelpCtrl extends HelpCtrl {
  confirm() {
    service(AccountService).setUserPreference('completed_rethink_intro_replay', 'true')
    const duration = Number(this.state.params.duration ?? 0)
    void service(NavigationService).navigate('app.rethink-replay', { duration }, { replace: true })
  }
}

import { AccountService } from '../../clientservices/account/accountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Says what it is good for to speak words of one's own, and leads on to the microphone. */
export class RelaxRecordHelpCtrl extends HelpCtrl {
  confirm() {
    void service(AccountService).setUserPreference('completed_visualization_intro', 'true')
    const { nextState = 'app.breathe-record', maxTime, meditationMode } = this.state.params
    const params = { maxTime, meditationMode }
    void service(NavigationService).navigate(nextState as 'app.breathe-record', params, { replace: true })
  }
}

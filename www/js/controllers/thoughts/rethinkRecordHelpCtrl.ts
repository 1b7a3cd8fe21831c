import { AccountService } from '../../clientservices/account/accountService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Before a thought is spoken. */
export class RethinkRecordHelpCtrl extends HelpCtrl {
  confirm() {
    service(AccountService).setUserPreference('completed_rethink_intro_record', 'true')
    void service(NavigationService).navigate('app.rethink-record', {}, { replace: true })
  }
}

import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Before a thought is spoken. */
export class RethinkRecordHelpCtrl extends HelpCtrl {
  confirm() {
    this.goOn('completed_rethink_intro_record', 'app.rethink-record')
  }
}

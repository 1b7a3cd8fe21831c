import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Before the member listens to the spoken thought. */
export class RethinkReplayHelpCtrl extends HelpCtrl {
  confirm() {
    const duration = Number(this.state.params.duration ?? 0)
    this.goOn('completed_rethink_intro_replay', 'app.rethink-replay', { duration })
  }
}

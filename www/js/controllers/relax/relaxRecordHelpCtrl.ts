import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Says what it is good for to speak words of one's own, and leads on to the microphone. */
export class RelaxRecordHelpCtrl extends HelpCtrl {
  confirm() {
    const { nextState = 'app.breathe-record', maxTime, meditationMode } = this.state.params
    const params = { maxTime, meditationMode }
    this.goOn('completed_visualization_intro', nextState as 'app.breathe-record', params)
  }
}

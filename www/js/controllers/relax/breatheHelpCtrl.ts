import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Says how to breathe along, and leads on to the exercise as it was set up. */
export class BreatheHelpCtrl extends HelpCtrl {
  confirm() {
    const { cycleLength, bgAudioSource, meditationMode, breathingSounds, src } = this.state.params
    const params = { cycleLength, bgAudioSource, meditationMode, breathingSounds, src }
    this.goOn('completed_breathe_intro', 'app.breathe-exercise', params)
  }
}

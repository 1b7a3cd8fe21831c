import { breatheParams } from '../../clientservices/relax/breathing.ts'
import { RethinkRecordCtrl } from '../thoughts/rethinkRecordCtrl.ts'

/** Records the words that the member wants to hear with each breath. */
export class BreatheRecordCtrl extends RethinkRecordCtrl {
  private readonly setUp = breatheParams(this.preferences)
  /** In seconds: the words last no longer than a breath. */
  readonly cycleLength = this.setUp.cycleLength

  override async nextStep() {
    if (!(await this.closeRecording())) return
    const { cycleLength, bgAudioSource } = this.setUp
    this.goOn({ src: this.src, cycleLength, bgAudioSource, meditationMode: this.state.params.meditationMode })
  }
}

import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { cleanString } from '../../helpers/texts.ts'
import { t } from '../../texts.ts'
import { ThoughtStepCtrl } from './thoughtStepCtrl.ts'

/** A step that is one question and one text. What is typed is kept with every letter. */
export class GenericTextThoughtsCtrl extends ThoughtStepCtrl {
  thought = this.thoughts.getThoughtText(this.thoughtId, this.draftKey) || (this.recordingObject?.notes ?? '')

  constructor(state: ScreenState) {
    super(state)
    this.watch(
      () => this.thought,
      (text) => this.thoughts.setThoughtText(this.thoughtId, this.draftKey, text),
    )
  }

  get hasText() {
    return this.thought !== ''
  }

  getStepExample() {
    return this.step.example ? `${t('EXAMPLES')} ${t(this.step.example)} ${t('TAP_TO_START')}` : ''
  }

  getNextStepText() {
    if (!this.hasText) return t('START')
    return t(this.isLastStep ? 'FINISHED' : 'CONTINUE')
  }

  nextStep() {
    if (!this.hasText) return
    const answer = cleanString(this.thought)
    // What later steps have made of it goes with another answer only.
    if (answer !== this.recordingObject?.notes) this.storeAnswer(answer)
    this.goToNextStep()
  }

  protected storeAnswer(text: string) {
    this.audio.addRecording(undefined, undefined, this.step.type, text.length, this.thoughtId, text)
  }

  protected get draftKey() {
    return `${this.stepIndex}.0`
  }
}

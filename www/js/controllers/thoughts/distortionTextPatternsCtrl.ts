import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { GenericTextThoughtsCtrl } from './genericTextThoughtsCtrl.ts'

/**
 * Asks for a way out of each thinking trap, one screen a trap. Each answer stays with its trap: after a step back, other
 * passages may be marked.
 */
export class DistortionTextPatternsCtrl extends GenericTextThoughtsCtrl {
  constructor(state: ScreenState) {
    super(state)
    // The answers are its tags: it has no text of its own.
    if (!this.recordingObject) super.storeAnswer('')
    // Those of a finished record.
    this.recordingObject?.tags?.forEach(({ tagString = '' }, place) => {
      const trap = this.traps[place]
      if (trap !== undefined && this.thoughts.getThoughtText(this.thoughtId, trap) === undefined)
        this.thoughts.setThoughtText(this.thoughtId, trap, tagString)
    })
    this.thought = this.thoughts.getThoughtText(this.thoughtId, this.trap) ?? ''
  }

  get tagIndex() {
    return Number(this.state.params.tagIndex ?? 0)
  }

  override getStepName() {
    return this.thoughts.getRecordingTagDisplay([this.trap], 'negative')
  }

  override getNextStepText() {
    if (!this.hasText) return t('START')
    return t(this.isLastTrap ? 'FINISHED' : 'CONTINUE')
  }

  protected override get draftKey() {
    return this.trap
  }

  protected override storeAnswer(text: string) {
    this.thoughts.setThoughtText(this.thoughtId, this.trap, text)
    this.thoughts.storeWaysOut(this.thoughtObject)
  }

  protected override goToNextStep() {
    if (this.isLastTrap) return this.finishRecord()
    const params = { ...this.paramsOf(this.stepIndex), tagIndex: this.tagIndex + 1 }
    void this.navigation.navigate('app.distortedtextpatterns', params)
  }

  private get traps() {
    return this.thoughts.getUniqueDistortions(this.thoughtObject.recordings.thought?.tags ?? [])
  }

  private get trap() {
    return this.traps[this.tagIndex] ?? ''
  }

  private get isLastTrap() {
    return this.tagIndex >= this.traps.length - 1
  }
}

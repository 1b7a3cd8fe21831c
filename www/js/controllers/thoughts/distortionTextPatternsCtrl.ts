import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { GenericTextThoughtsCtrl } from './genericTextThoughtsCtrl.ts'

/** Asks for a way out of each thinking trap, one screen a trap. */
export class DistortionTextPatternsCtrl extends GenericTextThoughtsCtrl {
  private readonly traps = this.thoughts.getUniqueDistortions(
    this.thoughtObject.recordings[this.step.recordingToAnalyze ?? 'thought']?.tags ?? [],
  )
  readonly tagIndex = Number(this.state.params.tagIndex ?? 0)

  constructor(state: ScreenState) {
    super(state)
    // The answers are its tags: it has no text of its own.
    if (!this.recordingObject) super.storeAnswer('')
    this.thought ||= this.recordingObject?.tags?.[this.tagIndex]?.tagString ?? ''
  }

  override getStepName() {
    return this.thoughts.getRecordingTagDisplay([this.traps[this.tagIndex] ?? ''], 'negative')
  }

  override getNextStepText() {
    if (!this.hasText) return t('START')
    return t(this.isLastTrap ? 'FINISHED' : 'CONTINUE')
  }

  /** By its place: after a step back the new answer replaces the earlier one. */
  protected override storeAnswer(tagString: string) {
    const answers = [...(this.recordingObject?.tags ?? [])].slice(0, this.traps.length)
    answers[this.tagIndex] = { tagString, tagTypeString: 'negative', tagTime: 0 }
    this.storeTags(answers)
  }

  protected override goToNextStep() {
    if (this.isLastTrap) return this.finishRecord()
    const params = { ...this.paramsOf(this.stepIndex), tagIndex: this.tagIndex + 1 }
    void this.navigation.navigate('app.distortedtextpatterns', params)
  }

  private get isLastTrap() {
    return this.tagIndex >= this.traps.length - 1
  }
}

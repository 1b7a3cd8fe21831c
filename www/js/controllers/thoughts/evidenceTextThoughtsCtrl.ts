import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { cleanTagText } from '../../clientservices/thoughts/cleanTagText.ts'
import type { RecordingTag } from '../../clientservices/thoughts/thought.ts'
import { ThoughtStepCtrl } from './thoughtStepCtrl.ts'

/** What speaks for a thought, and what against it. */
export class EvidenceTextThoughtsCtrl extends ThoughtStepCtrl {
  readonly tagIndex = Number(this.state.params.tagIndex ?? 0)
  protected readonly numTags: number = Number(this.state.params.numTags ?? 1)
  evidenceFor = this.storedText('positive')
  evidenceAgainst = this.storedText('negative')

  constructor(state: ScreenState) {
    super(state)
    if (!this.recordingObject)
      this.audio.addRecording(undefined, undefined, this.step.type, 0, this.thoughtId)
    // At once: it is there again after a visit to the help, and after the app has ended.
    this.watch(
      () => [this.evidenceFor, this.evidenceAgainst],
      () => this.storePair(),
    )
  }

  get hasText() {
    return this.evidenceFor !== '' && this.evidenceAgainst !== ''
  }

  get isLastPair() {
    return this.tagIndex >= this.numTags - 1
  }

  getNextStepText() {
    if (!this.hasText) return t('START')
    return t(this.isLastPair ? 'FINISHED' : 'CONTINUE')
  }

  getEvidenceForExample() {
    return this.step.forExample ? `${t('EXAMPLES')} ${t(this.step.forExample)}` : ''
  }

  getEvidenceAgainstExample() {
    return this.step.againstExample ? `${t('EXAMPLES')} ${t(this.step.againstExample)}` : ''
  }

  nextStep() {
    if (!this.hasText) return
    this.storePair()
    if (this.isLastPair) return this.goToNextStep()
    const params = { ...this.paramsOf(this.stepIndex), tagIndex: this.tagIndex + 1, numTags: this.numTags }
    void this.navigation.navigate('app.evidencetextthoughts', params)
  }

  private get tags(): RecordingTag[] {
    return this.recordingObject?.tags ?? []
  }

  private storedText(type: RecordingTag['tagTypeString']) {
    const isIt = (tag: RecordingTag) => tag.tagTime === this.tagIndex && tag.tagTypeString === type
    return this.tags.find(isIt)?.tagString ?? ''
  }

  private storePair() {
    const pair = [
      { tagString: cleanTagText(this.evidenceFor), tagTypeString: 'positive' },
      { tagString: cleanTagText(this.evidenceAgainst), tagTypeString: 'negative' },
    ] as const
    const others = this.tags.filter(({ tagTime }) => tagTime !== this.tagIndex)
    this.storeTags([...others, ...pair.map((tag) => ({ ...tag, tagTime: this.tagIndex }))])
  }
}

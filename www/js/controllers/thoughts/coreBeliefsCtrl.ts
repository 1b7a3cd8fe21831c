import { cleanTagText } from '../../clientservices/thoughts/cleanTagText.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { ThoughtStepCtrl } from './thoughtStepCtrl.ts'

/** A chain of beliefs, each the answer to the one before. The last is the core belief. */
export class CoreBeliefsCtrl extends ThoughtStepCtrl {
  /** The last one waits to be written. */
  beliefs = [...(this.recordingObject?.tags ?? []).map(({ tagString = '' }) => tagString), '']

  constructor(state: ScreenState) {
    super(state)
    this.watch(
      () => [...this.beliefs],
      () => this.extendChain(),
    )
  }

  get hasText() {
    return this.beliefs[0] !== ''
  }

  get thought() {
    return this.recordingObject?.notes ?? ''
  }

  getNextStepText() {
    return t(this.hasText ? 'CONTINUE' : 'START')
  }

  getPlaceholder(index: number) {
    if (index === 0) return t('CORE_BELIEF_HINT_TEXT')
    return `${t('CORE_BELIEF_HINT_TEXT_ALT')} ${t('CORE_BELIEF_HINT_FINISH_TEXT')}`
  }

  /** Straight on, also for those who are new to it. */
  nextStep() {
    if (!this.hasText) return
    const numTags = this.storeBeliefs()
    this.keyboard.hide()
    const params = { ...this.paramsOf(this.stepIndex + 1), numTags }
    void this.navigation.navigate('app.corebeliefevidence', params)
  }

  private extendChain() {
    if (this.beliefs.at(-1) !== '') this.beliefs.push('')
    if (this.beliefs.length > 1) this.hideHints()
    this.storeBeliefs()
  }

  /** Answers how many there are. */
  private storeBeliefs() {
    const written = this.beliefs.filter((belief) => belief !== '')
    this.storeTags(
      written.map((belief, tagTime) => ({
        ...{ tagString: cleanTagText(belief), tagTypeString: 'negative' },
        ...{ tagTime, tagSpan: 1 },
      })),
    )
    return written.length
  }
}

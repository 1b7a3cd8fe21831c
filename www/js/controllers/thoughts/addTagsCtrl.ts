import { cleanTagText } from '../../clientservices/thoughts/cleanTagText.ts'
import { equalShare, setShare, type Share } from '../../clientservices/thoughts/shares.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { ThoughtStepCtrl } from './thoughtStepCtrl.ts'

interface Factor extends Share {
  tagTime: number
  /** Keeps its row on the page apart from the others. */
  key: number
}

/** Everything that played a part in what happened, each with its share. The last row waits to be written. */
export class AddTagsCtrl extends ThoughtStepCtrl {
  tags: Factor[] = []
  private rows = 0
  /** The shares as they stood when the finger touched a slider. */
  private sharesBefore: number[] = []

  constructor(state: ScreenState) {
    super(state)
    const stored = this.recordingObject?.tags ?? []
    if (stored.length > 0) {
      for (const { tagString = '', tagSpan = 0 } of stored) this.createTag(tagString, tagSpan)
      this.createTag()
    } else {
      this.createTag(t('MY_FAULT'), 100)
      this.createTag()
    }
  }

  get hasText() {
    return this.tags.length > 1
  }

  getNextStepText() {
    return t('FINISHED')
  }

  createTag(tagString = '', tagSpan = 0) {
    this.tags.push({ tagString, tagSpan, tagTime: this.tags.length, key: this.rows++ })
    if (this.tags.length > 2) this.hideHints()
  }

  /** After every letter. A row without a text goes and leaves its share to the first. */
  tagChanged(tag: Factor) {
    const index = this.tags.findIndex(({ key }) => key === tag.key)
    if (tag.tagString === '') {
      this.tags.splice(index, 1)
      this.tags[0]!.tagSpan += tag.tagSpan
      this.onTouch()
      this.setPercentage(this.tags.at(-2) ?? this.tags[0]!, equalShare(this.tags))
    } else if (index === this.tags.length - 1) {
      this.onTouch()
      if (this.tags.length > 1) this.setPercentage(this.tags[index]!, equalShare(this.tags))
      this.createTag()
    }
    this.onTouch()
    this.storeFactors()
  }

  onTouch() {
    this.sharesBefore = this.tags.map(({ tagSpan }) => tagSpan)
  }

  setPercentage(tag: Factor, share: number) {
    setShare(this.tags, tag, share, this.sharesBefore)
    this.storeFactors()
  }

  nextStep() {
    this.storeFactors(({ tagSpan }) => tagSpan > 0)
    this.finishRecord()
  }

  /** Until the end also those without a share. */
  private storeFactors(counts: (factor: Factor) => boolean = () => true) {
    const counting = this.tags.filter((factor) => factor.tagString && counts(factor))
    this.storeTags(
      counting.map(({ tagString, tagSpan, tagTime }) => ({
        ...{ tagString: cleanTagText(tagString), tagTypeString: 'negative' },
        ...{ tagTime, tagSpan },
      })),
    )
  }
}

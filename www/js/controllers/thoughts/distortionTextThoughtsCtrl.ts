import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { inOrder, stretchAt, stretchBetween, wordsOf } from '../../clientservices/thoughts/highlights.ts'
import { chooseTrap, type TrapKey } from '../../clientservices/thoughts/thinkingTraps.ts'
import type { RecordingTag } from '../../clientservices/thoughts/thought.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import TagsModal from '../../../views/thoughts/thoughts.tags.modal.vue'
import { ThoughtStepCtrl } from './thoughtStepCtrl.ts'

const TAG_MODAL = 'ThoughtsTagModal'
const CLOSES_WITHIN = 300

/**
 * Marks the words in which a thinking trap hides. A finger draws a highlight from its first word to its last;
 * keys and screen readers choose the one, then the other. After that the member says which traps it has.
 */
export class DistortionTextThoughtsCtrl extends ThoughtStepCtrl {
  private readonly accessibility = service(AccessibilityService)
  readonly words = wordsOf(this.recordingObject?.notes)
  highlights: RecordingTag[] = inOrder(this.recordingObject?.tags ?? [])
  /** Being drawn, or waiting for its traps. */
  activeTag: RecordingTag | undefined = undefined
  /** The word where it was begun. */
  private startHighlight: number | undefined = undefined
  tagsToApply: TrapKey[] = []
  /** The marked word whose traps are shown. */
  shownWord: number | undefined = undefined
  private isModalOpen = false

  get usingScreenReader() {
    return this.accessibility.usingScreenReader
  }

  get canGoToNextStep() {
    return this.highlights.length > 0 || this.activeTag !== undefined
  }

  override getStepByline() {
    const { bylineAria } = this.step
    return this.usingScreenReader && bylineAria ? t(bylineAria) : super.getStepByline()
  }

  getNextStepText() {
    return t(this.isLastStep ? 'FINISHED' : 'CONTINUE')
  }

  highlightOf(word: number) {
    return stretchAt(this.activeTag ? [...this.highlights, this.activeTag] : this.highlights, word)
  }

  /** A finger touches a word. */
  spanClicked(word: number) {
    if (this.isModalOpen) return
    // The end of an earlier touch went unnoticed.
    if (this.startHighlight !== undefined) return this.highlightMoved(word)
    if (this.highlightOf(word)) {
      this.shownWord = word
      return
    }
    this.startHighlight = word
    this.activeTag = { tagTypeString: 'negative', tagTime: word, tagSpan: 1 }
  }

  /** The highlight follows, but stops where another one begins. */
  highlightMoved(word: number) {
    if (this.startHighlight === undefined || !this.activeTag) return
    Object.assign(this.activeTag, stretchBetween(this.highlights, this.startHighlight, word))
  }

  finishedHighlighting() {
    this.startHighlight = undefined
    this.hideHints()
    if (this.activeTag) this.showTagModal()
  }

  /** By keys or a screen reader: the first word of a highlight, then its last one. */
  chooseWord(word: number) {
    if (this.startHighlight === undefined) {
      this.spanClicked(word)
      if (this.activeTag) this.accessibility.speak(t('THOUGHTS_CHOOSE_LAST_WORD'))
    } else {
      this.highlightMoved(word)
      this.finishedHighlighting()
    }
  }

  getTagTitle(word: number) {
    const { tagString = '', tagTypeString } = this.highlightOf(word)!
    return this.thoughts.getRecordingTagDisplay(tagString.split(','), tagTypeString)
  }

  clearHighlight(word: number) {
    const cleared = this.highlightOf(word)
    this.shownWord = undefined
    this.keep(this.highlights.filter(({ tagTime }) => tagTime !== cleared?.tagTime))
  }

  isSelected(key: TrapKey) {
    return this.tagsToApply.includes(key)
  }

  setTagToApply(key: TrapKey) {
    this.tagsToApply = chooseTrap(this.tagsToApply, key)
  }

  assignTags() {
    if (this.activeTag)
      this.keep([...this.highlights, { ...this.activeTag, tagString: this.tagsToApply.join() }])
    this.closeTagModal()
  }

  closeTagModal() {
    this.dropHighlight()
    // The second of two quick taps must not reach the words below.
    this.later(CLOSES_WITHIN, () => (this.isModalOpen = false))
    this.overlays.closeModal(TAG_MODAL)
  }

  dropHighlight() {
    this.activeTag = undefined
    this.startHighlight = undefined
  }

  distortionNextStep() {
    if (this.activeTag) this.finishedHighlighting()
    else this.goToNextStep()
  }

  private showTagModal() {
    if (this.isModalOpen) return
    this.isModalOpen = true
    this.tagsToApply = ['notsure']
    const options = { modalId: TAG_MODAL, template: TagsModal, vm: this }
    const close = () => this.closeTagModal()
    this.overlays.modal.open({ ...options, onBack: close }).catch(close)
  }

  /** At once on the thought: it is there again after a visit to the help, and after the app has ended. */
  private keep(highlights: RecordingTag[]) {
    this.highlights = inOrder(highlights)
    this.storeTags(this.highlights)
    this.thoughts.storeWaysOut(this.thoughtObject)
  }
}

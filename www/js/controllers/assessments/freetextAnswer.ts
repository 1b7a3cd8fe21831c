import { Reactive } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { answerTextOf, ownWords, type ShownOption } from './shownOptions.ts'

export const LONGEST_OWN_TEXT = 100

/** Several answers at once, and one in the member's own words. */
export class FreetextAnswer extends Reactive {
  options: ShownOption[]
  /** While the member writes their own words, in place of the list. */
  freeText?: string
  freeTextError = false

  constructor(options: ShownOption[]) {
    super()
    this.options = options
  }

  get answerText() {
    return answerTextOf(this.options)
  }

  /** Means that none of the others fits. */
  get noneOption() {
    return this.options.findLast(({ label }) => label === t('NONE'))
  }

  get ownOption() {
    return this.options.find(({ isCustom }) => isCustom)
  }

  editOwnText() {
    this.freeText = this.ownOption?.label ?? ''
    this.freeTextError = false
  }

  write(text: string) {
    this.freeText = text
    this.freeTextError = false
  }

  cancelOwnText() {
    this.freeText = undefined
  }

  /** An empty text takes the own answer away. */
  saveOwnText() {
    const text = this.freeText?.trim()
    this.removeOwnText()
    if (text) {
      if (this.noneOption) this.noneOption.checked = false
      this.options.push(ownWords(text))
    }
    this.freeText = undefined
  }

  removeOwnText() {
    this.options = this.options.filter(({ isCustom }) => !isCustom)
  }
}

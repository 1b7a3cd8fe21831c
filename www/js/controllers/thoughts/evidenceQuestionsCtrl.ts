import type { RecordingTag } from '../../clientservices/thoughts/thought.ts'
import { t } from '../../texts.ts'
import { ThoughtStepCtrl } from './thoughtStepCtrl.ts'

export const EVIDENCE_QUESTIONS = [1, 2, 3, 4, 5] as const

/** Five questions to a thought, each answered with no or yes, a yes maybe with a note. There is no way back. */
export class EvidenceQuestionsCtrl extends ThoughtStepCtrl {
  readonly questions = EVIDENCE_QUESTIONS
  readonly answers: RecordingTag[] = EVIDENCE_QUESTIONS.map((_, tagTime) => ({
    tagTypeString: 'negative',
    tagTime,
    tagSpan: 1,
  }))
  index = 0
  isShowingHelp = false
  isShowingNotes = false

  get thought() {
    return this.recordingObject?.notes ?? ''
  }

  get note() {
    return this.answers[this.index]!.tagString ?? ''
  }

  set note(text: string) {
    this.answers[this.index]!.tagString = text
  }

  getQuestionText() {
    return t(`EVIDENCE_QUESTION_${EVIDENCE_QUESTIONS[this.index]!}`)
  }

  getQuestionHelp() {
    return t(`EVIDENCE_QUESTION_${EVIDENCE_QUESTIONS[this.index]!}_HELP`)
  }

  getQuestionFollowup() {
    return t(`EVIDENCE_QUESTION_${EVIDENCE_QUESTIONS[this.index]!}_FOLLOWUP`)
  }

  showHelp() {
    this.isShowingHelp = !this.isShowingHelp
  }

  setNegative() {
    this.answers[this.index]!.tagTypeString = 'negative'
    this.goOn()
  }

  setPositive() {
    this.answers[this.index]!.tagTypeString = 'positive'
    this.isShowingNotes = true
  }

  /** The same for a note and for none. */
  goOn() {
    if (this.index === EVIDENCE_QUESTIONS.length - 1) {
      this.storeTags(this.answers)
      return this.finishRecord()
    }
    this.isShowingNotes = this.isShowingHelp = false
    this.index++
  }
}

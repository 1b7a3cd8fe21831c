import type { AssessmentQuestion, Choice } from '../../clientservices/assessments/assessments.ts'
import { ASSESSMENT_ABANDONED_ERROR } from '../../clientservices/assessments/assessmentsService.ts'
import {
  answerTo,
  getAllQuestions,
  getPartDescription,
  isAnswered,
  isFirstQuestionOfPart,
  partHasDescription,
} from '../../clientservices/assessments/questions.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AssessmentScreenCtrl } from './assessmentScreenCtrl.ts'
import { FreetextAnswer } from './freetextAnswer.ts'
import { shownOptions, type ShownOption } from './shownOptions.ts'

/** Time to see what was chosen, and to choose again. */
const AUTO_ANSWER_AFTER = 650
const RESULTS_AFTER = 1500

/** Asks one question at a time. The next one comes as soon as the server has the answer. */
export class AssessmentBaseCtrl extends AssessmentScreenCtrl {
  private readonly completeModal = service(CompleteModalService)
  question?: AssessmentQuestion
  /** For one answer out of several. */
  options: ShownOption[] = []
  /** For several answers. */
  freetext?: FreetextAnswer
  /** For a number. */
  numberRangeInput?: number
  numberRangeError = false
  private dropChoice = () => {}
  isSaving = false
  /** Chosen while an earlier one was being saved: it waits for that. */
  private nextAnswer?: Choice

  protected show() {
    const { assessment, place } = this
    this.dropPendingChoice()
    this.nextAnswer = undefined
    this.question = getAllQuestions(assessment)[place.questionIndex]
    if (!this.question) return void this.flow.leave()
    const answer = answerTo(this.question, this.request?.userAssessment?.assessmentAnswers)
    this.options = shownOptions(this.question, answer)
    const isMulti = this.question.questionType === 'MULTI_SELECT_FREETEXT'
    this.freetext = isMulti ? new FreetextAnswer(this.options) : undefined
    this.numberRangeInput = answer?.choiceId ?? undefined
    this.numberRangeError = false
  }

  get questionsLength() {
    return getAllQuestions(this.assessment).length
  }

  get instructions() {
    return this.assessment?.parts[this.place.partIndex]?.instructions
  }

  get hasDescription() {
    return !!this.assessment && !!getPartDescription(this.assessment, this.place.partIndex)
  }

  showHelp() {
    void this.flow.showHelp(this.assessment!, this.place.partIndex, this.place.isWeekly)
  }

  /** Only the last choice within a moment counts, and only for the question it was made on. */
  choose(option?: ShownOption) {
    this.dropPendingChoice()
    if (option?.id === undefined) return
    const choice = { choiceId: option.id, answerText: null }
    if (this.isSaving) return void (this.nextAnswer = choice)
    this.dropChoice = this.later(AUTO_ANSWER_AFTER, () => void this.answer(choice))
  }

  private dropPendingChoice() {
    this.dropChoice()
  }

  answerFreetext() {
    const answerText = this.freetext?.answerText
    if (answerText) void this.answer({ choiceId: null, answerText })
  }

  get numberRange() {
    const { options = [] } = this.question ?? {}
    return { min: options[0]?.value ?? 0, max: options.at(-1)?.value ?? 0, label: this.options[0]?.label }
  }

  get rangeMessage() {
    const { min, max } = this.numberRange
    return t('ASSESSMENT_INTEGER_RANGE_ERROR', { minValue: min, maxValue: max })
  }

  setNumber(value?: number) {
    this.numberRangeError = !Number.isInteger(value)
    if (!this.numberRangeError) this.numberRangeInput = value
  }

  get canAnswerNumber() {
    return this.numberRangeInput !== undefined && !this.numberRangeError
  }

  answerNumber() {
    if (this.canAnswerNumber) void this.answer({ choiceId: this.numberRangeInput!, answerText: null })
  }

  private async answer(choice: Choice) {
    if (!this.question) return
    if (this.isSaving) return void (this.nextAnswer = choice)
    const { assessmentRequestId, questionIndex } = this.place
    // Whether or not the answer can be saved: the member has said it.
    this.flow.showSelfHarmAlert(this.assessment!, questionIndex, choice)
    if (!this.environment.isOnline()) return void this.flow.showOfflineError()
    if (this.hasLostPreviousAnswer()) return this.exitOnError(t('ASSESSMENT_ERROR'))
    this.isSaving = true
    try {
      await this.assessments.answerQuestion(assessmentRequestId, this.question.id, choice, questionIndex)
    } catch (error) {
      return await this.explainFailure(error)
    } finally {
      this.isSaving = false
    }
    if (this.hasEnded) return
    // Of the question that is shown now: the member may have gone back meanwhile.
    const next = this.nextAnswer
    this.nextAnswer = undefined
    if (next) await this.answer(next)
    else if (this.place.questionIndex === questionIndex) this.goToNextQuestion()
  }

  /** A user context has brought the request without it. */
  private hasLostPreviousAnswer() {
    const previous = getAllQuestions(this.assessment)[this.place.questionIndex - 1]
    const answers = this.request?.userAssessment?.assessmentAnswers
    return !!previous && !!answers && !isAnswered(answerTo(previous, answers))
  }

  private async explainFailure(error: unknown) {
    const isAbandoned = error instanceof Error && error.message === ASSESSMENT_ABANDONED_ERROR
    const followUp = () => {
      if (!isAbandoned) broadcast('event:userContextRefreshRequest')
      else this.flow.onAssessmentExit(this.place.assessmentRequestId, this.appointmentId)
    }
    const text = t(isAbandoned ? 'ASSESSMENT_ABANDONED_ERROR' : 'ASSESSMENT_ERROR')
    await tellFailure(error, text, () => this.exitOnError(text, followUp))
  }

  private async exitOnError(template: string, followUp = () => {}) {
    await this.overlays.popup.alert({
      title: t('OH_NO'),
      template,
      okText: t('OK_GOT_IT_BTN'),
    })
    followUp()
    // The member may have left before the server has failed, and is to know all the same.
    if (!this.hasEnded) void this.flow.leave()
  }

  private goToNextQuestion() {
    const { place, assessment } = this
    const questionIndex = place.questionIndex + 1
    if (questionIndex >= this.questionsLength) return this.complete()
    const entersPart = isFirstQuestionOfPart(assessment!, place.partIndex + 1, questionIndex)
    const partIndex = place.partIndex + (entersPart ? 1 : 0)
    if (entersPart && partHasDescription(assessment!, partIndex))
      return void this.flow.goToIntro({ ...place, partIndex, questionIndex })
    Object.assign(place, { partIndex, questionIndex })
    this.show()
  }

  /** Nothing is posted, and the answers stay. */
  goBack() {
    const { place, assessment } = this
    if (!assessment) return void this.flow.leave()
    const entersPart = isFirstQuestionOfPart(assessment, place.partIndex, place.questionIndex)
    if (place.questionIndex === 0 || (entersPart && partHasDescription(assessment, place.partIndex)))
      return void this.flow.goToIntro(place, 'back')
    place.questionIndex--
    if (entersPart) place.partIndex--
    this.show()
  }

  private complete() {
    broadcast('event:userContextRefreshRequest')
    // Taken away below, or closed by the member.
    this.completeModal
      .open('NICELY_DONE21', undefined, undefined, 'COMPLETED_ASSESSMENT_MESSAGE')
      .catch(() => {})
    this.later(RESULTS_AFTER, () => void this.showResults())
  }

  /** Over the screen that the questionnaire was started from. */
  private async showResults() {
    const { isTakingDueDASSAssessment: isDue } = this.flow
    const { assessmentRequestId } = this.place
    const { request } = this
    const areShown = await this.flow.openResultsModal(request!, false, isDue).then(
      () => true,
      (error: unknown) => reportCaught(error, 'The results cannot be shown'),
    )
    await this.completeModal.dismiss()
    if (!areShown && !isDue) await this.overlays.showAlert(t('ASSESSMENT_RESULTS_LATER'))
    void this.flow.leave()
    if (!areShown && isDue)
      this.flow.broadcastDueDASSAssessmentFinished(assessmentRequestId, this.appointmentId)
  }
}

/*
 * Runs the card that asks for a score and sends the choice behind it. The assessment is fetched on
 * creation and again when the user context is initialized; until its parts are there `question` is
 * undefined and `submit` does nothing. A high score also leads to the rating prompt, a moment
 * after the thanks.
 */
import { AppRatingService } from '../../clientservices/account/appRatingService.ts'
import type { AssessmentRequest } from '../../clientservices/assessments/assessments.ts'
import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { NpsAnswers } from '../../clientservices/home/npsAnswers.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText, t } from '../../texts.ts'

/**
 * Inclusive: 9 and 10 lead to the prompt, 8 does not.
 */
const LIKES_IT = 9
/** The thanks come first. */
const ASKS_AFTER = 1500

/** Asks how likely the member is to recommend the app. */
export class RecommendFeedItemCtrl extends Controller {
  private readonly rating = service(AppRatingService)
  private readonly answers = service(NpsAnswers)
  private readonly assessments = service(AssessmentsService)
  private readonly general = service(GeneralService)
  readonly request: AssessmentRequest
  value = 10

  constructor(request: AssessmentRequest) {
    super()
    this.request = request
    void this.getReady()
    // After a change of language it comes anew.
    this.on('event:userContextInitialized', () => void this.getReady())
  }

  /** Nothing until the question is there, whole. */
  get question() {
    const part = this.assessments.getAssessmentById(this.request.assessmentId)?.parts[0]
    const question = part?.questions[0]
    if (!part?.description || !question?.text || !question.options) return undefined
    // The comparison is strict, so `Number` lets a value that arrives as the text '9' still find
    // the option 9. Without a matching option `choiceId` stays undefined.
    const answer = question.options.find(({ value }) => value === Number(this.value))
    return {
      id: question.id,
      title: keyOrText(part.description),
      text: keyOrText(question.text),
      answer: keyOrText(answer?.text),
      choiceId: answer?.id,
    }
  }

  submit() {
    const { question } = this
    // Stops both for a question not yet loaded and for a value without an option, before anything
    // is sent or thanked for.
    if (question?.choiceId === undefined) return
    void this.answers.answer(this.request.id, question.id, question.choiceId)
    this.general.showToast(t('NPS_TOAST_SUCCESS'), true, 'bottom')
    // Longer than this card lasts.
    if (Number(this.value) >= LIKES_IT) setTimeout(() => this.rating.checkForRatingPrompt(), ASKS_AFTER)
  }

  /**
   * Keeps no result itself: `question` reads the assessment through `getAssessmentById`.
   */
  private async getReady() {
    // The member may be reading the cards above.
    await this.assessments.getAssessment(this.request.assessmentId, false, { isQuiet: true })
  }
}

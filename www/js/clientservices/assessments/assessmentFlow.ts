import type { StateName } from '../../app.routes.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { monthBefore } from '../../helpers/dates.ts'
import type { Direction } from '../../router/change.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { MemberService } from '../core/memberService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Assessment, AssessmentRequest, Choice } from './assessments.ts'
import { AssessmentsService, DASS } from './assessmentsService.ts'
import { assessmentResultsModal } from './modals.ts'
import {
  getAllQuestions,
  getPartDescription,
  getQuestionIndex,
  isFirstQuestionOfPart,
  partHasDescription,
  partIndexOf,
} from './questions.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The questionnaire before a session is answered. */
    'event:dueDASSAssessmentFinished': undefined
  }
}

/** Where the member is in a questionnaire. */
export interface Place {
  assessmentId: number
  assessmentRequestId: number
  partIndex: number
  questionIndex: number
  /** The weekly check-in is a DASS with friendlier words. */
  isWeekly: boolean
}

type RequestEvent = 'IN_PROGRESS' | 'FINISHED' | 'ABANDONED'

const PROGRESS_STATE = 'app.progress-moodTab'
/** Asks about thoughts of death, whatever the answer but the first. */
const SELF_HARM = { shortName: 'PHQ-9', questionIndex: 8 }

/** The way through a questionnaire: from where the member was, over its screens and results, and back there. */
export class AssessmentFlow extends MemberService {
  private readonly assessments = service(AssessmentsService)
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  /** Where the member came from. */
  private initialState: StateName = 'app.home'
  /** The session begins once it is answered. */
  isTakingDueDASSAssessment = this.held('isTakingDueDASSAssessment', () => false)

  /** Opens the questionnaire where the member left it, and returns to the given screen when it ends. */
  async startAssessment(
    requestId: number,
    forceRefresh: boolean,
    isWeekly: boolean,
    initialState: StateName,
  ): Promise<void> {
    if (!this.environment.isOnline()) return this.showOfflineError()
    const request = this.assessments.getAssessmentRequestById(requestId)
    if (!request) return
    this.initialState = initialState
    this.isTakingDueDASSAssessment = false
    const assessment = await this.assessments.getAssessment(request.assessmentId, forceRefresh)
    if (!assessment) return

    // A user context may have come meanwhile.
    const latest = this.assessments.getAssessmentRequestById(requestId) ?? request
    if (this.assessments.isAssessmentRequestComplete(requestId)) return
    const answers = latest.userAssessment?.assessmentAnswers
    const questionIndex = Math.max(0, getQuestionIndex(assessment, answers))
    const partIndex = Math.max(0, partIndexOf(assessment, questionIndex))
    const place = {
      assessmentId: assessment.id,
      assessmentRequestId: requestId,
      partIndex,
      questionIndex,
      isWeekly,
    }
    const beginsPart = isFirstQuestionOfPart(assessment, partIndex, questionIndex)
    const hasIntro = questionIndex === 0 || (beginsPart && partHasDescription(assessment, partIndex))
    return hasIntro ? this.goToIntro(place) : this.goToQuestion(place)
  }

  /** The same before a session: `event:dueDASSAssessmentFinished` tells that it may begin. */
  startDueDASSAssessment(
    requestId: number,
    forceRefresh: boolean,
    isWeekly: boolean,
    initialState: StateName,
    appointmentId: number,
  ): Promise<void> {
    const isOpen = this.startAssessment(requestId, forceRefresh, isWeekly, initialState)
    this.postEvent(requestId, 'IN_PROGRESS', appointmentId)
    this.isTakingDueDASSAssessment = true
    return isOpen
  }

  goToIntro(place: Place, direction?: Direction) {
    return this.navigation.navigate('app.assessment-intro', { ...place }, this.step(direction))
  }

  goToQuestion(place: Place, direction?: Direction) {
    return this.navigation.navigate('app.assessment-question', { ...place }, this.step(direction))
  }

  /** To where the questionnaire was started. */
  leave() {
    const params = this.initialState === PROGRESS_STATE ? { tab: 'assessments' } : {}
    return this.navigation.navigate(this.initialState, params, this.step())
  }

  /** The way back leads past the screens of the questionnaire. */
  private step(direction?: Direction) {
    const { name = '' } = this.navigation.getCurrentState() ?? {}
    return { replace: name.startsWith('app.assessment-'), ...(direction && { direction }) }
  }

  /** Shows the scores, beside those of the month before. Fulfilled as soon as the member sees them. */
  async openResultsModal(request: AssessmentRequest, isReviewing = true, isTakingDueDASS = false) {
    const { id, assessmentId, userAssessment } = request
    const finishedAt = userAssessment?.finishedAt ?? Date.now()
    const asked = this.assessments.getAssessmentHistory(monthBefore(finishedAt), finishedAt)
    // After the last answer the member looks at a word of praise meanwhile.
    const history = await (isReviewing ? this.overlays.loading.showForPromise(asked) : asked)
    await assessmentResultsModal.show({
      scores: userAssessment?.scores ?? [],
      history: history.filter((other) => other.assessmentId === assessmentId).reverse(),
      isReviewing,
      isDASS: assessmentId === DASS,
      isTakingDueDASS,
      assessmentRequestId: id,
    })
  }

  showOfflineError() {
    return this.overlays.popup.alert({
      title: t('HOLD_ON'),
      template: t('ASSESSMENT_OFFLINE_ERROR'),
      okText: t('OK_GOT_IT_BTN'),
    })
  }

  showHelp(assessment: Assessment, partIndex: number, isWeekly: boolean) {
    const text = isWeekly
      ? t('DASS21_P1_DESCRIPTION_NON_CLINICAL')
      : getPartDescription(assessment, partIndex)
    return this.overlays.popup.alert({ template: text, okText: t('OK_GOT_IT_BTN') })
  }

  /** Says where help is. The questionnaire goes on below, and nothing covers it until the member closes it. */
  showSelfHarmAlert(assessment: Assessment, questionIndex: number, { choiceId }: Choice) {
    if (assessment.shortName !== SELF_HARM.shortName || questionIndex !== SELF_HARM.questionIndex) return
    if (choiceId === getAllQuestions(assessment)[questionIndex]?.options[0]?.id) return
    void this.overlays.popup.alert({
      template: `${t('PHQ9_SCORE_Q9')}<div class="crisis-numbers">${t('CRISIS_NUMBERS')}</div>`,
      okText: t('OK_GOT_IT_BTN'),
      // The numbers are the action.
      okType: 'button-cancel',
      staysOnTop: true,
    })
  }

  /** The member closes the questionnaire before its first question. */
  onAssessmentExit(requestId: number, appointmentId?: number) {
    if (this.isTakingDueDASSAssessment) this.logDueDASSAssessmentAbandonedEvent(requestId, appointmentId)
  }

  logDueDASSAssessmentAbandonedEvent(requestId: number, appointmentId?: number) {
    this.postEvent(requestId, 'ABANDONED', appointmentId)
    this.isTakingDueDASSAssessment = false
  }

  /** The session begins. */
  broadcastDueDASSAssessmentFinished(requestId: number, appointmentId?: number) {
    broadcast('event:dueDASSAssessmentFinished')
    this.postEvent(requestId, 'FINISHED', appointmentId)
    this.isTakingDueDASSAssessment = false
  }

  /** Nobody waits for it. */
  private postEvent(requestId: number, status: RequestEvent, appointmentId?: number) {
    const assessmentId = this.assessments.getAssessmentRequestById(requestId)?.assessmentId ?? DASS
    const address = `/assessments/${assessmentId}/requests/${requestId}/events`
    this.authHttp.post(address, { status, appointmentId }).error(() => {})
  }
}

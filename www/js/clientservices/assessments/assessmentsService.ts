import type { StateName } from '../../app.routes.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { monthBefore } from '../../helpers/dates.ts'
import type { Direction } from '../../router/change.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { RecentChanges } from '../session/recentChanges.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type {
  Assessment,
  AssessmentContext,
  AssessmentRequest,
  AssessmentScore,
  Choice,
  UserAssessment,
} from './assessments.ts'
import { assessmentResultsModal } from './modals.ts'
import {
  answerTo,
  getAllQuestions,
  getPartDescription,
  getQuestionIndex,
  isAnswered,
  isFirstQuestionOfPart,
  isSameAnswer,
  isWhole,
  partHasDescription,
  partIndexOf,
  withAnswer,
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

const COMPLETE_STATUS = 'COMPLETE'
const PROGRESS_STATE = 'app.progress-moodTab'
const DASS = 6
/** Asks about thoughts of death, whatever the answer but the first. */
const SELF_HARM = { shortName: 'PHQ-9', questionIndex: 8 }

/** The member has begun, but the server has taken back their answers. */
export const ASSESSMENT_ABANDONED_ERROR = 'ASSESSMENT_ABANDONED_ERROR'

/**
 * The questionnaires that the member is asked to answer. Each answer goes to the server as soon as it is given,
 * with all earlier ones, and counts only once the server has it.
 */
export class AssessmentsService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)

  assessmentContext: AssessmentContext = this.stored('assessmentContext', () => ({ requests: [] }))
  /** The questions that have been fetched so far, in the member's language. */
  assessments: Assessment[] = this.held('assessments', () => [])
  /** What the server has got, by request. */
  private readonly sentAnswers = new RecentChanges<[id: number, answers: UserAssessment]>()
  /** Requests of which the server may have other answers than the app: the last post has failed. */
  doubtful: number[] = this.held('doubtful', () => [])

  /** Where the member came from. */
  private initialState: StateName = 'app.home'
  /** The session begins once it is answered. */
  isTakingDueDASSAssessment = this.held('isTakingDueDASSAssessment', () => false)
  protected override readonly contextParts: ContextParts = {
    assessmentContext: {
      form: { requests: [] },
      take: (assessments) => this.setAssessmentContext(assessments),
    },
  }

  setAssessmentContext(context: AssessmentContext = { requests: [] }) {
    const sent = new Map(this.sentAnswers.latest)
    const requests = context.requests.map((request) => {
      const userAssessment = sent.get(request.id)
      return userAssessment ? { ...request, userAssessment } : request
    })
    this.assessmentContext = { ...context, requests }
    this.store('assessmentContext')
  }

  getAssessmentRequests() {
    return this.assessmentContext.requests
  }

  getAssessmentRequestById(id: number) {
    return this.getAssessmentRequests().find((request) => request.id === id)
  }

  /** Those that the care team has sent, whatever their day. */
  getTodaysAssessmentRequests() {
    return this.getAssessmentRequests().filter(({ requesterId }) => requesterId !== 0)
  }

  /** To be answered before a therapy session: the newest. */
  getDueDASSAssessmentRequest(): AssessmentRequest | undefined {
    return this.getAssessmentRequests()
      .filter((request) => request.assessmentId === DASS && !isComplete(request))
      .sort((one, other) => other.createdAt - one.createdAt)[0]
  }

  isAssessmentRequestComplete(id: number) {
    return isComplete(this.getAssessmentRequestById(id))
  }

  /**
   * Here only, for an answer that waits to be sent. Keep the copy to be sent after this call: it then says of
   * itself that it is complete, and when.
   */
  markAssessmentRequestAsComplete(id: number) {
    const request = this.getAssessmentRequestById(id)
    if (!request) return
    request.userAssessment = completed(request.userAssessment ?? {})
    this.store('assessmentContext')
  }

  /** The questions: fetched once, or again on demand. Nothing when they cannot be had, which the member is told. */
  async getAssessment(
    id: number,
    forceRefresh = false,
    { isQuiet = false } = {},
  ): Promise<Assessment | undefined> {
    const held = this.getAssessmentById(id)
    if (held && !forceRefresh) return held
    try {
      const asked = this.authHttp.get<Assessment>(`/assessments/${id}`)
      const { data } = await (isQuiet ? asked : this.overlays.loading.showForPromise(asked))
      this.assessments = [...this.assessments.filter((other) => other.id !== data.id), data]
      return data
    } catch (error) {
      reportUnlessHttp(error, 'A questionnaire cannot be fetched')
      if (!isQuiet) await tellFailure(error, t('GENERIC_ERROR'))
      return undefined
    }
  }

  getAssessmentById(id: number) {
    return this.assessments.find((assessment) => assessment.id === id)
  }

  /** Opens the questionnaire where the member left it, and returns to the given screen when it ends. */
  async startAssessment(
    requestId: number,
    forceRefresh: boolean,
    isWeekly: boolean,
    initialState: StateName,
  ): Promise<void> {
    if (!this.environment.isOnline()) return this.showOfflineError()
    const request = this.getAssessmentRequestById(requestId)
    if (!request) return
    this.initialState = initialState
    this.isTakingDueDASSAssessment = false
    const assessment = await this.getAssessment(request.assessmentId, forceRefresh)
    if (!assessment) return

    // A user context may have come meanwhile.
    const latest = this.getAssessmentRequestById(requestId) ?? request
    if (isComplete(latest)) return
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

  /** Rejects when the server has not got the answer: it then counts as not given. */
  async answerQuestion(requestId: number, questionId: number, answer: Choice, questionIndex: number) {
    const request = this.getAssessmentRequestById(requestId)
    if (!request) throw undefined
    const { userAssessment = {}, assessmentId } = request
    if (!userAssessment.assessmentAnswers && questionIndex > 0) throw new Error(ASSESSMENT_ABANDONED_ERROR)

    const answers = userAssessment.assessmentAnswers ?? []
    const assessment = this.getAssessmentById(assessmentId)
    const isLast = questionIndex === getAllQuestions(assessment).length - 1
    const isKnown = isSameAnswer(answerTo({ id: questionId }, answers), answer)
    if (isKnown && !this.doubtful.includes(requestId) && (!isLast || isComplete(request))) return

    const assessmentAnswers = withAnswer(answers, questionId, answer)
    const isDone = !!assessment && isWhole(assessment, assessmentAnswers)
    const given = { ...userAssessment, assessmentAnswers }
    await this.post(request, isDone ? completed(given, Date.now()) : given)
  }

  /** Posts the answers that the request holds, and keeps the scores of a complete one. */
  async saveAssessmentRequest(request?: AssessmentRequest): Promise<void> {
    if (!request) return
    const { userAssessment = {}, assessmentId } = request
    const answers = userAssessment.assessmentAnswers ?? []
    const assessment = this.getAssessmentById(assessmentId)
    // After a restart the questions are unknown: only a rating, which has one, is kept for so long.
    const isDone = assessment ? isWhole(assessment, answers) : answers.length > 0 && answers.every(isAnswered)
    await this.post(request, isDone ? completed(userAssessment) : userAssessment)
  }

  /** Past requests with their scores, between two times in milliseconds, the latest first. */
  async getAssessmentHistory(startDate: number, endDate: number): Promise<AssessmentRequest[]> {
    const params = { startDate, endDate }
    return (await this.authHttp.get<AssessmentRequest[]>('/assessments/requests', { params })).data
  }

  /** Shows the scores, beside those of the month before. Fulfilled as soon as the member sees them. */
  async openResultsModal(request: AssessmentRequest, isReviewing = true, isTakingDueDASS = false) {
    const { id, assessmentId, userAssessment } = request
    const finishedAt = userAssessment?.finishedAt ?? Date.now()
    const asked = this.getAssessmentHistory(monthBefore(finishedAt), finishedAt)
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

  /** After a change of language: answers given half-way are taken back, here and on the server. */
  async resetAllRequestsInProgress(): Promise<void> {
    this.assessments = []
    const begun = this.getAssessmentRequests().filter(
      (request) => !isComplete(request) && request.userAssessment?.assessmentAnswers?.length,
    )
    await Promise.all(
      begun.map((request) => {
        const assessmentAnswers = request.userAssessment!.assessmentAnswers!.map((answer) => ({
          ...answer,
          choiceId: null,
          answerText: null,
        }))
        return this.post(request, { ...request.userAssessment, assessmentAnswers })
      }),
    )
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
      template: t('PHQ9_SCORE_Q9') + t('CRISIS_NUMBERS'),
      okText: t('OK_GOT_IT_BTN'),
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

  /** What the server has taken comes into force here, also in a list that a user context has just brought. */
  private async post({ id, assessmentId }: AssessmentRequest, answers: UserAssessment) {
    this.doubtful = [...this.doubtful, id]
    const address = `/assessments/${assessmentId}/request/${id}`
    const { data } = await this.authHttp.post<AssessmentScore[]>(address, answers)
    this.doubtful = this.doubtful.filter((other) => other !== id)
    const taken = answers.status === COMPLETE_STATUS ? { ...answers, scores: data } : answers
    this.sentAnswers.note([id, taken])
    const held = this.getAssessmentRequestById(id)
    if (held) Object.assign(held, { userAssessment: taken, new: false })
    this.store('assessmentContext')
  }

  /** Nobody waits for it. */
  private postEvent(requestId: number, status: RequestEvent, appointmentId?: number) {
    const assessmentId = this.getAssessmentRequestById(requestId)?.assessmentId ?? DASS
    const address = `/assessments/${assessmentId}/requests/${requestId}/events`
    this.authHttp.post(address, { status, appointmentId }).error(() => {})
  }
}

function isComplete(request?: AssessmentRequest) {
  return request?.userAssessment?.status === COMPLETE_STATUS
}

/** The time of an answer that was kept for later is that at which it was given. */
function completed(answers: UserAssessment, finishedAt = answers.finishedAt ?? Date.now()): UserAssessment {
  return { ...answers, status: COMPLETE_STATUS, finishedAt }
}

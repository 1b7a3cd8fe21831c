import type { StateName } from '../../app.routes.ts'
import { MemberService } from '../core/memberService.ts'
import { notBuiltYet } from '../core/notBuiltYet.ts'
import type { Assessment, AssessmentContext, AssessmentRequest } from './assessments.ts'

const COMPLETE_STATUS = 'COMPLETE'
const DASS = 6

export class AssessmentsService extends MemberService {
  assessmentContext: AssessmentContext = this.held('assessmentContext', () => ({ requests: [] }))

  setAssessmentContext(context?: AssessmentContext) {
    this.assessmentContext = context ?? { requests: [] }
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

  /** Here only, for an answer that waits to be sent. */
  markAssessmentRequestAsComplete(id: number) {
    const answers = this.getAssessmentRequestById(id)?.userAssessment
    if (answers) answers.status = COMPLETE_STATUS
  }

  /** The questions. Nothing when they cannot be had. */
  getAssessment(_id: number): Promise<Assessment | undefined> {
    return Promise.resolve(undefined)
  }

  /** Posts the answers that the request holds, and keeps the scores of a complete one. */
  saveAssessmentRequest(_request: AssessmentRequest): Promise<void> {
    return notBuiltYet()
  }

  /** Opens the questionnaire where the member left it, and returns to the given screen when it ends. */
  startAssessment(
    _requestId: number,
    _forceRefresh: boolean,
    _isWeekly: boolean,
    _initialState: StateName,
  ): Promise<void> {
    return notBuiltYet()
  }

  /** The same before a session: `event:dueDASSAssessmentFinished` tells that it may begin. */
  startDueDASSAssessment(
    _requestId: number,
    _forceRefresh: boolean,
    _isWeekly: boolean,
    _initialState: StateName,
    _appointmentId: number,
  ): Promise<void> {
    return notBuiltYet()
  }

  /** Past requests with their scores, between two times in milliseconds. */
  getAssessmentHistory(_startDate: number, _endDate: number): Promise<AssessmentRequest[]> {
    return notBuiltYet()
  }

  /** Shows the scores, beside those of the month before. Fulfilled when the member closes them. */
  openResultsModal(_request: AssessmentRequest): Promise<void> {
    return notBuiltYet()
  }

  /** After a change of language: answers given half-way are taken back, here and on the server. */
  resetAllRequestsInProgress(): Promise<void> {
    return notBuiltYet()
  }
}

function isComplete(request?: AssessmentRequest) {
  return request?.userAssessment?.status === COMPLETE_STATUS
}

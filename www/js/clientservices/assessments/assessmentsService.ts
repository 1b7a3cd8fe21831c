import type { StateName } from '../../app.routes.ts'
import { MemberService } from '../core/memberService.ts'
import { notAvailable } from '../core/notAvailable.ts'
import type { Assessment, AssessmentContext, AssessmentRequest } from './assessments.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The questionnaire before a session is answered. */
    'event:dueDASSAssessmentFinished': undefined
  }
}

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
  getAssessment(id: number): Promise<Assessment | undefined>
  getAssessment() {
    return Promise.resolve(undefined)
  }

  /** Posts the answers that the request holds, and keeps the scores of a complete one. */
  saveAssessmentRequest(request: AssessmentRequest): Promise<void>
  saveAssessmentRequest() {
    return notAvailable()
  }

  /** Opens the questionnaire where the member left it, and returns to the given screen when it ends. */
  startAssessment(
    requestId: number,
    forceRefresh: boolean,
    isWeekly: boolean,
    initialState: StateName,
  ): Promise<void>
  startAssessment() {
    return notAvailable()
  }

  /** The same before a session: `event:dueDASSAssessmentFinished` tells that it may begin. */
  startDueDASSAssessment(
    requestId: number,
    forceRefresh: boolean,
    isWeekly: boolean,
    initialState: StateName,
    appointmentId: number,
  ): Promise<void>
  startDueDASSAssessment() {
    return notAvailable()
  }

  /** Past requests with their scores, between two times in milliseconds. */
  getAssessmentHistory(startDate: number, endDate: number): Promise<AssessmentRequest[]>
  getAssessmentHistory() {
    return notAvailable()
  }

  /** Shows the scores, beside those of the month before. Fulfilled when the member closes them. */
  openResultsModal(request: AssessmentRequest): Promise<void>
  openResultsModal() {
    return notAvailable()
  }

  /** After a change of language: answers given half-way are taken back, here and on the server. */
  resetAllRequestsInProgress(): Promise<void> {
    return notAvailable()
  }
}

function isComplete(request?: AssessmentRequest) {
  return request?.userAssessment?.status === COMPLETE_STATUS
}

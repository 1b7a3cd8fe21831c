import { MemberService } from './memberService.ts'

export interface AssessmentContext {
  requests: AssessmentRequest[]
}

export interface AssessmentRequest {
  id: number
  /** 0: the system itself. */
  requesterId: number
  userAssessment?: unknown
  new?: boolean
}

export class AssessmentsService extends MemberService {
  assessmentContext: AssessmentContext = this.stored('assessmentContext', () => ({ requests: [] }))

  setAssessmentContext(context?: AssessmentContext) {
    this.assessmentContext = context ?? { requests: [] }
    this.store('assessmentContext')
  }

  getAssessmentRequests() {
    return this.assessmentContext.requests
  }
}

import { MemberService } from '../core/memberService.ts'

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
  assessmentContext: AssessmentContext = this.held('assessmentContext', () => ({ requests: [] }))

  setAssessmentContext(context?: AssessmentContext) {
    this.assessmentContext = context ?? { requests: [] }
  }

  getAssessmentRequests() {
    return this.assessmentContext.requests
  }
}

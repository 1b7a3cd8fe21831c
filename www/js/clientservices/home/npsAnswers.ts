import { service, Service } from '../../foundation/reactive.ts'
import type { AssessmentRequest } from '../assessments/assessments.ts'
import { AssessmentsService } from '../assessments/assessmentsService.ts'
import { OfflineQueue } from '../core/offlineQueue/offlineQueue.ts'

/** Answers to the question whether the member would recommend the app. They wait until the server has them. */
export class NpsAnswers extends Service {
  private readonly assessments = service(AssessmentsService)
  private readonly waiting = new OfflineQueue<AssessmentRequest>({
    key: 'offline_nps_answer',
    about: ({ id }) => String(id),
    send: ([request]) => this.assessments.saveAssessmentRequest(request),
    refused: () => {},
  })

  isWaiting(requestId: number) {
    return this.waiting.entries.some(({ id }) => id === requestId)
  }

  /** The question is answered from now on, whatever the network does. */
  async answer(requestId: number, questionId: number, choiceId: number) {
    this.assessments.markAssessmentRequestAsComplete(requestId)
    const request = this.assessments.getAssessmentRequestById(requestId)
    if (!request) return
    const assessmentAnswers = [{ questionId, choiceId, answerText: null }]
    await this.waiting.add({ ...request, userAssessment: { ...request.userAssessment, assessmentAnswers } })
  }
}

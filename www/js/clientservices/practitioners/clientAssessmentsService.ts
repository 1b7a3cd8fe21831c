/*
 * Fetches questionnaires and manages the requests by which a practitioner has a client answer
 * them. Definitions read through getClientAssessment are kept in a map for as long as the service
 * lives, while requests and results are fetched anew each time. A request is addressed by the
 * questionnaire's id and its own id together.
 */
import { Service, service } from '../../foundation/reactive.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import type { ClientAssessmentRequest } from './client.ts'

/** A questionnaire that practitioners may ask their clients to answer. */
export interface ClientAssessmentDefinition {
  id: number
  /** A text key. */
  name: string
  shortName: string
  /** Present when asking for it costs something. */
  feeCode: string | null
  price?: string | number | null
}

/** When a client is asked, and how often. */
export interface RequestTimes {
  requestDate: Date | number
  repeating: boolean
  intervalDays: number | null
}

/** Questionnaires between practitioners and their clients. */
export class ClientAssessmentsService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly definitions = new Map<number, ClientAssessmentDefinition>()

  getAssessments() {
    return this.authHttp.get<ClientAssessmentDefinition[]>('/assessments')
  }

  getAssessment(id: number) {
    return this.authHttp.get<ClientAssessmentDefinition>(`/assessments/${id}`)
  }

  /** Asks the server only once. */
  async getClientAssessment(id: number) {
    // Written as a negation so that NaN is refused too, since NaN <= 0 would be false. As the
    // method is async, the caller gets a rejected promise.
    if (!(id > 0)) throw new Error('There is no such assessment')
    // A definition is stored once its answer has come, so calls that overlap before that each send
    // a request. A failed request stores nothing, and the next call tries again.
    const known = this.definitions.get(id) ?? (await this.getAssessment(id)).data
    this.definitions.set(id, known)
    return known
  }

  getAssessmentRequests(accountId: number) {
    return this.authHttp.get<ClientAssessmentRequest[]>('/practitioner/assessmentrequests', {
      params: { accountId },
    })
  }

  /** Forced, the server no longer objects. */
  requestAssessment(accountId: number, assessmentId: number, times: RequestTimes, force = false) {
    // Not awaited: the request goes out without waiting for the preference to be saved.
    void service(PreferencesService).setUserPreference('practitioner_completed_postupgrade', 'true')
    const body = { accountId, ...times }
    // The parameter is left out when not forcing, rather than sent as false.
    return this.authHttp.post(`/assessments/${assessmentId}/request`, body, {
      params: force ? { force: 'true' } : {},
    })
  }

  editAssessmentRequest(accountId: number, assessmentId: number, requestId: number, times: RequestTimes) {
    return this.authHttp.put(`/assessments/${assessmentId}/request/${requestId}`, { accountId, ...times })
  }

  cancelAssessmentRequest(assessmentId: number, requestId: number) {
    return this.authHttp.delete(`/assessments/${assessmentId}/request/${requestId}`)
  }

  getAssessmentResults(assessmentId: number, requestId: number) {
    return this.authHttp.get<ClientAssessmentRequest>(`/assessments/${assessmentId}/request/${requestId}`)
  }

  /**
   * The report comes as binary data, so it is asked for as a Blob and not as JSON.
   */
  downloadPDF(assessmentId: number, requestId: number) {
    const path = `/assessments/${assessmentId}/request/${requestId}/report.pdf`
    return this.authHttp.get<Blob>(path, { responseType: 'blob' })
  }
}

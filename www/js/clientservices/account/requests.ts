import type { Appointment } from './careTeam.ts'
import { AccountProfile } from './profile.ts'

interface TherapyQuestion {
  therapyQuestionKey: string
  therapyQuestionLabel: string
}

/** Small requests that several features make for the member. */
export abstract class AccountRequests extends AccountProfile {
  registerGCMToken(token: string) {
    return this.authHttp.post(this.address('/account/gcmToken'), token)
  }

  registerAPNSToken(token: string) {
    return this.authHttp.post(this.address('/account/apnsToken'), token)
  }

  getAvailableGroupSessions(pathDayId: number) {
    return this.authHttp.get<Appointment[]>(this.address('/account/groupSession'), { params: { pathDayId } })
  }

  /** Error code 1025: the session is full. */
  claimGroupSession(id: number) {
    return this.authHttp.post(this.address(`/account/groupSession/${id}`))
  }

  unenrollFromGroupSession(appointmentId: number) {
    return this.authHttp.delete(this.address(`/account/groupSession/${appointmentId}`))
  }

  /** Takes the member out of the sponsoring organisation. */
  async disconnectInsurer() {
    return (await this.authHttp.post(this.address('/account/disconnectSponsor'))).data
  }

  getTherapyPollQuestions() {
    return this.authHttp.get<TherapyQuestion[]>(this.address('/account/therapy-questions'))
  }

  storeExclusionAnswers(answers: string[], isCoaching: boolean) {
    return this.authHttp.post(this.address('/account/therapy-questions'), { answers, isCoaching })
  }

  /** A signed address that the system's browser can open. */
  getCareteamDocumentUrl(id: number) {
    return this.authHttp.get<{ url: string }>(this.address(`/account/documents/${id}`))
  }

  /** Tells the server that the app went to the background. */
  setOffline() {
    return this.authHttp.post(this.address('/account/setOffline'))
  }

  ping() {
    return this.authHttp.get(this.address('/ping'))
  }
}

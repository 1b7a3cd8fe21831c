import { convertToUpperCaseWithUnderScore } from '../../helpers/texts.ts'
import type { Appointment } from './careTeam.ts'
import { AccountProfile } from './profile.ts'

export type ReportWeek = 'current' | 'last'

/** Whom a member's report of a week goes to. */
export interface ReportRecipient {
  name: string
  email: string
  /** Who it is to the member, in the words of their language. */
  type: string
}

interface TherapyQuestion {
  therapyQuestionKey: string
  therapyQuestionLabel: string
}

/** Small requests that several features make for the member. */
export abstract class AccountRequests extends AccountProfile {
  registerGCMToken(token: string) {
    return this.authHttp.post('/account/gcmToken', token)
  }

  registerAPNSToken(token: string) {
    return this.authHttp.post('/account/apnsToken', token)
  }

  /** To the address of the account. */
  sendReportToSelf(week: ReportWeek, userName: string) {
    const body = { sendToSelf: true, week, userName }
    return this.authHttp.post('/activity/sendReportToSelf', body)
  }

  sendReportToOther(week: ReportWeek, userName: string, recipient: ReportRecipient) {
    const body = { sendToSelf: false, week, userName, ...recipient }
    return this.authHttp.post('/activity/sendReportToOther', body)
  }

  /** For the service's own figures: that something happened, such as `scheduleHabitReminder`. */
  logEvent(name: string, attributes?: Record<string, string | number>) {
    const list = attributes && Object.entries(attributes)
    return this.authHttp.post('/account/events', {
      eventName: convertToUpperCaseWithUnderScore(name),
      attributes: list?.map(([paramName, paramValue]) => ({ paramName, paramValue })),
    })
  }

  getAvailableGroupSessions(pathDayId: number) {
    return this.authHttp.get<Appointment[]>('/account/groupSession', { params: { pathDayId } })
  }

  /** Error code 1025: the session is full. */
  claimGroupSession(id: number) {
    return this.authHttp.post(`/account/groupSession/${id}`)
  }

  unenrollFromGroupSession(appointmentId: number) {
    return this.authHttp.delete(`/account/groupSession/${appointmentId}`)
  }

  /** Takes the member out of the sponsoring organisation. */
  async disconnectInsurer() {
    return (await this.authHttp.post('/account/disconnectSponsor')).data
  }

  getTherapyPollQuestions() {
    return this.authHttp.get<TherapyQuestion[]>('/account/therapy-questions')
  }

  storeExclusionAnswers(answers: string[], isCoaching: boolean) {
    return this.authHttp.post('/account/therapy-questions', { answers, isCoaching })
  }

  /** A signed address that the system's browser can open. */
  getCareteamDocumentUrl(id: number) {
    return this.authHttp.get<{ url: string }>(`/account/documents/${id}`)
  }

  /** Tells the server that the app went to the background. */
  setOffline() {
    return this.authHttp.post('/account/setOffline')
  }

  ping() {
    return this.authHttp.get('/ping')
  }
}

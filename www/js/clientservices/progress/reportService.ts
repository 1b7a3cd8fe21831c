import { Service, service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { exportModal } from './modals.ts'

export type ReportWeek = 'current' | 'last'

/** Whom a member's report of a week goes to. */
export interface ReportRecipient {
  name: string
  email: string
  /** Who it is to the member, in the words of their language. */
  type: string
}

/** What the member has chosen and typed. */
export interface ReportForm {
  week: ReportWeek
  recipient: 'me' | 'other'
  meData: { name: string }
  otherData: ReportRecipient & { userName: string }
}

declare module '../core/drafts.ts' {
  interface DraftForms {
    /** Of a report that could not be sent. */
    report: ReportForm
  }
}

/** Reports of a week, by e-mail. */
export class ReportService extends Service {
  private readonly authHttp = service(AuthHttp)

  /** Lets the member send one. Fulfilled when the window closes. */
  exportProgressHistory(): Promise<void> {
    return exportModal.open().catch(() => {})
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
}

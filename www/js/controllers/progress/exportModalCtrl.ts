/*
 * Holds the form for sending a weekly report to the member or to another person. The fields start
 * from a draft if an earlier report failed, and otherwise from defaults. send checks the input,
 * passes it to the report service and closes the modal whatever the outcome; on failure it stores
 * the input as a draft for the next opening.
 */
import { AccountService } from '../../clientservices/account/accountService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { isStale } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import type { ReportWeek } from '../../clientservices/progress/reportService.ts'
import { ReportService } from '../../clientservices/progress/reportService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { isEmailValid } from '../../helpers/emailAddress.ts'
import { t, type TextKey } from '../../texts.ts'

type Field = 'email' | 'name' | 'userName'

const KINDS: TextKey[] = [
  ...(['THERAPIST', 'PSYCHOLOGIST', 'PSYCHIATRIST', 'COUNSELOR', 'DOCTOR'] as const),
  ...(['COACH', 'PARENT', 'FRIEND', 'OTHER_PERSON'] as const),
]

/** Sends a report of the member's week to them or to somebody they trust. */
export class ExportModalCtrl extends ModalCtrl {
  private readonly account = service(AccountService)
  private readonly reports = service(ReportService)
  private readonly drafts = service(Drafts)
  /** A report that could not be sent goes on here. */
  private readonly draft = this.drafts.get('report')

  readonly weeks = [
    { name: t('THIS_WEEK'), value: 'current' as ReportWeek },
    { name: t('LAST_WEEK'), value: 'last' as ReportWeek },
  ]
  readonly recipients = [
    { name: t('YOURSELF'), value: 'me' as 'me' | 'other' },
    { name: t('OTHER_PERSON'), value: 'other' as 'me' | 'other' },
  ]
  /** The report names the kind as the member sees it here. */
  readonly kinds = KINDS.map((key) => ({ name: t(key), value: t(key) }))

  /**
   * Read once at construction, after the draft field above, on which it depends.
   */
  week = this.draft?.week ?? 'current'
  recipient = this.draft?.recipient ?? 'me'
  readonly meData = {
    email: this.account.getAccountUser().user?.email ?? '',
    name: this.draft?.meData.name ?? '',
  }
  /**
   * The draft is spread last, so its values win over the defaults; without a draft the spread adds
   * nothing.
   */
  readonly otherData = { type: t('THERAPIST'), email: '', name: '', userName: '', ...this.draft?.otherData }
  errors: Field[] = []
  sendingReport = false

  /**
   * Also gives up the draft, so closing by hand means that the next form starts empty.
   */
  close() {
    this.drafts.drop('report')
    this.modalInstance.close()
  }

  /** The member has mended something. */
  clearError(field: Field) {
    this.errors = this.errors.filter((other) => other !== field)
  }

  async send() {
    // Sending to oneself needs no checks. For another person, a faulty email or an empty name
    // stops the request and marks those fields.
    this.errors = this.recipient === 'me' ? [] : this.findErrors()
    if (this.errors.length || this.sendingReport) return
    this.sendingReport = true
    try {
      await this.request()
      this.close()
    } catch (error) {
      // Has to come before the draft is kept, because close drops the draft and would throw away
      // what was just stored. A stale error leaves no draft.
      this.close()
      const { week, recipient, meData, otherData } = this
      if (!isStale(error)) this.drafts.keep('report', { week, recipient, meData, otherData })
      tellFailure(error, t('SEND_REPORT_ERROR'))
    }
  }

  private request() {
    if (this.recipient === 'me') return this.reports.sendReportToSelf(this.week, this.meData.name)
    // The member's own name goes as a separate argument; type, email and name of the recipient
    // stay together.
    const { userName, ...recipient } = this.otherData
    return this.reports.sendReportToOther(this.week, userName, recipient)
  }

  private findErrors() {
    const { email, name, userName } = this.otherData
    const isFaulty = { email: !isEmailValid(email), name: !name, userName: !userName }
    return (Object.keys(isFaulty) as Field[]).filter((field) => isFaulty[field])
  }
}

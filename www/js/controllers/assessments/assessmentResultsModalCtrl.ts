import { AccountService } from '../../clientservices/account/accountService.ts'
import type { AssessmentRequest, AssessmentScore } from '../../clientservices/assessments/assessments.ts'
import { AssessmentFlow } from '../../clientservices/assessments/assessmentFlow.ts'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText } from '../../texts.ts'
import { shownScores, toggleActive, trendOf } from './resultsTrend.ts'

export interface AssessmentResults {
  scores: AssessmentScore[]
  /** Of the month before, the earliest first; the last one is the result itself. */
  history: AssessmentRequest[]
  /** Not right after the last answer. */
  isReviewing: boolean
  isDASS: boolean
  /** A session begins when the member closes them. */
  isTakingDueDASS: boolean
  assessmentRequestId: number
}

/** The scores of one questionnaire, and how they went over the month before. */
export class AssessmentResultsModalCtrl extends ModalCtrl<AssessmentResults> {
  private readonly account = service(AccountService)
  private readonly appointments = service(AppointmentsService)
  private readonly flow = service(AssessmentFlow)
  readonly data = this.modalInstance.data
  readonly scores = shownScores(this.data.scores)
  readonly trend = this.derived(() => trendOf(this.scores, this.data.history))

  constructor(modalInstance: ModalInstance<AssessmentResults>) {
    super(modalInstance)
    const appointmentId = this.appointments.getCurrentAppointment()?.id
    // However they are closed, unless by a sign-out.
    this.onEnd(() => {
      if (!this.data.isTakingDueDASS || !this.account.isLoggedIn()) return
      this.flow.broadcastDueDASSAssessmentFinished(this.data.assessmentRequestId, appointmentId)
    })
  }

  get isGraphEmpty() {
    return this.data.history.length <= 1
  }

  nameOf({ name }: { name: string }) {
    return keyOrText(name)
  }

  toggleActiveDoughnut(index: number) {
    toggleActive(this.scores, index)
  }

  closeModal() {
    this.modalInstance.dismiss()
  }
}

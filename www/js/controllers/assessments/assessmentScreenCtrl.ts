import type { Assessment } from '../../clientservices/assessments/assessments.ts'
import { AssessmentFlow, type Place } from '../../clientservices/assessments/assessmentFlow.ts'
import { AssessmentsService } from '../../clientservices/assessments/assessmentsService.ts'
import { getQuestionIndex, partIndexOf } from '../../clientservices/assessments/questions.ts'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { UserContextService } from '../../clientservices/memberSession/userContextService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** What both screens of a questionnaire share: where the member is in it, its questions, the back button. */
export abstract class AssessmentScreenCtrl extends ScreenCtrl {
  protected readonly assessments = service(AssessmentsService)
  protected readonly flow = service(AssessmentFlow)
  protected readonly environment = service(Environment)
  protected readonly overlays = service(OverlayService)
  private readonly appointments = service(AppointmentsService)
  private readonly contexts = service(UserContextService)
  /** The session that begins after the questionnaire. */
  protected readonly appointmentId = this.appointments.getCurrentAppointment()?.id
  readonly place: Place
  assessment?: Assessment

  constructor(state: ScreenState) {
    super(state)
    const { params } = state
    this.place = {
      assessmentId: Number(params.assessmentId),
      assessmentRequestId: Number(params.assessmentRequestId),
      partIndex: Number(params.partIndex),
      questionIndex: Number(params.questionIndex ?? 0),
      isWeekly: !!params.isWeekly,
    }
    this.assessment = this.assessments.getAssessmentById(this.place.assessmentId)
    this.onBackButton(BACK_PRIORITY.modal, () => this.goBack())
  }

  override beforeEnter() {
    // An old link: what is answered stays as it is. Within the flow, which always says whether it is the weekly
    // one, a gap may have been filled and the questions after it are still to be looked through.
    const isLink = typeof this.state.params.isWeekly !== 'boolean'
    if (isLink && this.isComplete) void this.flow.leave()
    else if (this.assessment) this.show()
    else void this.load()
  }

  private get isComplete() {
    return this.assessments.isAssessmentRequestComplete(this.place.assessmentRequestId)
  }

  abstract goBack(): void
  /** The questions are there. */
  protected abstract show(): void

  protected get request() {
    return this.assessments.getAssessmentRequestById(this.place.assessmentRequestId)
  }

  /** Opened by its address: the member goes on where they were, which may be further than the address says. */
  private async load() {
    if (!this.environment.isOnline()) {
      await this.flow.showOfflineError()
      return void this.flow.leave()
    }
    const assessment = await this.assessments.getAssessment(this.place.assessmentId)
    // At a first start it takes a moment to know what waits for the member.
    if (assessment && !this.request)
      await new Promise<void>((goOn) => this.contexts.onceUserContextInitialized(goOn))
    if (this.hasEnded) return
    if (this.isComplete) return void this.flow.leave()
    if (!assessment || !this.request) {
      if (assessment) await this.overlays.showAlert(t('GENERIC_ERROR'))
      return void this.flow.leave()
    }
    this.assessment = assessment
    const next = getQuestionIndex(assessment, this.request.userAssessment?.assessmentAnswers)
    this.place.questionIndex = Math.max(0, next)
    this.place.partIndex = partIndexOf(assessment, this.place.questionIndex)
    this.show()
  }
}

import { getIndexOfFirstQuestionOfPart } from '../../clientservices/assessments/questions.ts'
import { t } from '../../texts.ts'
import { AssessmentScreenCtrl } from './assessmentScreenCtrl.ts'

/** Opens a part of a questionnaire: what it is about, and the way on, back or out. */
export class AssessmentsIntroCtrl extends AssessmentScreenCtrl {
  protected show() {}

  get isFirstPart() {
    return this.place.partIndex === 0
  }

  get name() {
    if (!this.assessment) return ''
    return this.place.isWeekly ? t('CHECK_IN') : this.assessment.name
  }

  get assessmentPartDescription() {
    if (!this.assessment) return ''
    if (this.place.isWeekly && this.isFirstPart) return t('DASS21_P1_DESCRIPTION_NON_CLINICAL')
    return this.assessment.parts[this.place.partIndex]?.description ?? ''
  }

  startPart() {
    if (this.assessment) void this.flow.goToQuestion(this.place)
  }

  /** Out of the questionnaire, or to the last question of the part before. */
  goBack() {
    if (this.isFirstPart) this.leave()
    else this.goToPreviousPart()
  }

  /** What was answered is kept. */
  leave() {
    this.flow.onAssessmentExit(this.place.assessmentRequestId, this.appointmentId)
    void this.flow.leave()
  }

  private goToPreviousPart() {
    if (!this.assessment) return
    const { partIndex } = this.place
    const questionIndex = getIndexOfFirstQuestionOfPart(this.assessment, partIndex) - 1
    void this.flow.goToQuestion({ ...this.place, partIndex: partIndex - 1, questionIndex }, 'back')
  }
}

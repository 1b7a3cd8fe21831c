import { thoughtFlow } from '../../clientservices/thoughts/thoughtFlows.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { HelpCtrl } from '../shared/helpCtrl.ts'

/** Says what a written step is for: before it while the member is new to the activity, or when they ask. */
export class TextThoughtsGenericHelpCtrl extends HelpCtrl {
  private readonly activity =
    service(ThoughtsService).getActivityByName(String(this.state.params.activityType)) ??
    thoughtFlow('journal')
  readonly stepIndex = Number(this.state.params.stepIndex ?? 0)
  private readonly step = this.activity.steps[this.stepIndex] ?? this.activity.steps[0]!
  readonly title = t('STEP_AND_NAME', { step: this.stepIndex + 1, name: t(this.step.name) })
  readonly description = t(this.step.description)

  confirm() {
    const { activityType, numSteps, thoughtId } = this.state.params
    const params = { activityType, stepIndex: this.stepIndex, numSteps, ...(thoughtId ? { thoughtId } : {}) }
    this.goOn('completed_text_thoughts_intro_record', this.step.route, params)
  }
}

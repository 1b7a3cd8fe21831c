import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { AnxietySmartGoalService } from '../../clientservices/paths/anxietySmartGoalService.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { CardModalCtrl } from './cardModalCtrl.ts'
import { InfoCardStepper } from './infoCardStepper.ts'

export const LONGEST_GOAL = 512

/** The member writes down what they want to get back from worry. */
export class AnxietySmartGoalDefineActivityModalCtrl extends CardModalCtrl<{ activity: PathDayActivity }> {
  readonly cards = new InfoCardStepper(this, {
    activity: this.modalInstance.data.activity,
    longestText: LONGEST_GOAL,
  })

  /** The last one that was handed on, or that an earlier visit has left. */
  private firstText = this.cards.infoCards.find(({ initialTextInput }) => initialTextInput)?.initialTextInput

  onText(text: string) {
    this.cards.handOn(text, text !== this.firstText)
    this.firstText = text
  }

  onFirstStepBack() {
    this.modalInstance.close()
  }

  async onLastStepNext(text: string) {
    if (!requireNetwork('GENERIC_OFFLINE_ERROR')) return
    try {
      await service(AnxietySmartGoalService).createSmartGoal({ text })
    } catch (error) {
      tellFailure(error, undefined, (text) => service(GeneralService).showToast(text, true, 'bottom'))
      return
    }
    this.cards.forgetTexts()
    // However the member closes it, the step is done, also when they have left the cards before the reply.
    await service(CompleteModalService)
      .open(undefined, t('SMART_GOAL_SUCCESS'), 'OK_GOT_IT_BTN')
      .catch(() => {})
    service(ActivityService).recordActivity('COMPLETED_ANXIETY_YOUR_ANXIETY_GOALS')
    service(PathCompletion).setRequestUserContextRefresh()
    this.modalInstance.close()
  }
}

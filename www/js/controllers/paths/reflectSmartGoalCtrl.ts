import { ActivityService } from '../../clientservices/activities/activityService.ts'
import type { InfoCard, PathDayActivity, SmartGoal } from '../../clientservices/paths/path.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { service } from '../../foundation/reactive.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { cleanString } from '../../helpers/texts.ts'
import { t } from '../../texts.ts'
import { CardModalCtrl } from './cardModalCtrl.ts'
import { LONGEST_GOAL } from './defineSmartGoalCtrl.ts'
import { InfoCardStepper } from './infoCardStepper.ts'

interface Data {
  activity: PathDayActivity
  smartGoal: SmartGoal
}

/** The member reads their goal again, and writes down what has become of it. */
export class AnxietySmartGoalReflectActivityModalCtrl extends CardModalCtrl<Data> {
  readonly cards = new InfoCardStepper(this, {
    activity: this.modalInstance.data.activity,
    infoCards: withGoal(this.modalInstance.data),
    longestText: LONGEST_GOAL,
  })
  private thoughtId?: string | number

  onFirstStepBack() {
    this.modalInstance.close()
  }

  async onLastStepNext(text: string) {
    this.keep(cleanString(text))
    // However the member closes it, the step is done.
    await service(CompleteModalService)
      .open(undefined, t('SMART_GOAL_REFLECT_SUCCESS'), 'OK_GOT_IT_BTN')
      .catch(() => {})
    service(ActivityService).recordActivity('COMPLETED_ANXIETY_LOOKING_BACK_AT_YOUR_GOAL')
    this.modalInstance.close()
  }

  /** In the journal, which also sees to it that it reaches the server. Written once more, it is the same entry. */
  private keep(text: string) {
    const thoughts = service(AudioService)
    const id = (this.thoughtId ??= thoughts.createThought('JOURNAL').id)
    thoughts.addRecording(undefined, undefined, 'journal', text.length, id, text)
    void thoughts.postThought(id, 'JOURNAL')
    this.cards.forgetTexts()
  }
}

/** Copies: the journey's own cards do not know the goal. */
function withGoal({ activity, smartGoal }: Data): InfoCard[] {
  const goal = escapeMarkup(smartGoal.text ?? '').replace(/\r\n?|\n/g, '<br>')
  return (activity.infoCards ?? []).map((card) =>
    card.layout === 'ANXIETY_SMART_GOAL_DISPLAY'
      ? { ...card, cardText: `${card.cardText ?? ''}<p>${goal}</p>` }
      : { ...card },
  )
}

import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { allSteps, isAchieved, type SubGoal } from '../goals/goal.ts'
import { GoalsService } from '../goals/goalsService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { shareStepModal } from './modals.ts'

/** Asks which of the steps that they have done the member wants to share. Nothing when they have none, or want none. */
export async function chooseStep(isForHopeBoard = false): Promise<SubGoal | undefined> {
  const done = allSteps(service(GoalsService).getAccountSubGoals()).filter(isAchieved)
  if (done.length === 0) {
    const text = t('MISSING_EXPERIMENT_DATA_ERROR')
    await service(OverlayService)
      .modalPopup.alert({ template: text })
      .catch(() => {})
    return undefined
  }
  const steps = done.sort((one, other) => achievedAt(other) - achievedAt(one))
  return shareStepModal.open({ steps, isForHopeBoard }).catch(() => undefined)
}

const achievedAt = ({ achievedRecordedAtString, achievedRecordedAt }: SubGoal) =>
  Date.parse(achievedRecordedAtString ?? '') || Number(achievedRecordedAt)

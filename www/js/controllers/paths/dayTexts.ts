import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { lessonModal } from '../../clientservices/paths/modals.ts'
import type { PathDayActivity } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import RelaxTextModal from '../../../views/relax/relaxText.modal.vue'
import type { DayAudio } from './dayAudio.ts'

/** What the activities of a day say, for members who would rather read. */
export class DayTexts {
  private readonly overlays = service(OverlayService)
  private readonly audio: DayAudio

  constructor(audio: DayAudio) {
    this.audio = audio
  }

  /** Where there are cards, they offer the text of a sound or a film themselves. */
  shouldShowText(activity: PathDayActivity) {
    const { type, infoCards } = activity
    if (type === 'LESSON' || exerciseOf(activity)?.script) return true
    return ['AUDIO', 'VIDEO'].includes(type) && !infoCards?.length
  }

  async showText(activity: PathDayActivity) {
    const { audio, overlays } = this
    if (audio.isUnderWay) {
      const message = t('PATH_LESSON_READ_TEXT_PROMPT')
      if (!(await overlays.showConfirm(message, 'PATH_LESSON_READ', 'PATH_LESSON_KEEP_LISTENING'))) return
    }
    audio.pauseAll()
    if (exerciseOf(activity)) return this.viewRelaxText(activity)
    try {
      await lessonModal.open(activity.id)
    } catch {
      // Closed before the member was done with it.
      return
    }
    service(PathCompletion).checkLastPathDayActivity(activity)
    audio.clearPreventBack()
  }

  private async viewRelaxText(activity: PathDayActivity) {
    const exercise = exerciseOf(activity)!
    const closeTextModal = () => void this.overlays.modal.close(modal)
    const modal = await this.overlays.modal.open({
      modalId: 'RelaxTextModal',
      template: RelaxTextModal,
      vm: {
        meditationText: service(RelaxService).getMeditationScript(exercise),
        closeTextModal,
        finishTextExercise() {
          service(ActivityService).recordActivity(exercise.name)
          closeTextModal()
        },
      },
    })
  }
}

const exerciseOf = ({ activityId = 0 }: PathDayActivity) => service(RelaxService).getActivityById(activityId)

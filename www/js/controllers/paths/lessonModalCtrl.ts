import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { keyOrText, textOr } from '../../texts.ts'

/** The text of a lesson, for who would rather read than listen. */
export class LessonModalCtrl extends ModalCtrl<number, { activityCompleted: true }> {
  private readonly completion = service(PathCompletion)
  private readonly paths = service(PathService)

  /** Asked for anew each time: the journeys may be renewed while the member reads. */
  get activity() {
    return this.paths.getPathDayActivityById(this.modalInstance.data)
  }

  get name() {
    return keyOrText(this.activity?.name)
  }

  get content() {
    return textOr(this.activity?.lessonKey ?? '', '')
  }

  completeLesson() {
    const { pathId, pathDayId, id } = this.activity!
    void this.completion.completePathActivity(pathId, pathDayId, id)
    this.modalInstance.close({ activityCompleted: true })
  }

  close() {
    this.modalInstance.dismiss()
  }
}

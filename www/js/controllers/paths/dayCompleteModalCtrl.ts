import { AppRatingService } from '../../clientservices/account/appRatingService.ts'
import type { PathDay } from '../../clientservices/paths/path.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'

const RATING_AFTER = 500

/** Celebrates a finished day of a journey, and asks whether it has helped. */
export class DayCompleteModalCtrl extends ModalCtrl<PathDay> {
  private readonly rating = service(AppRatingService)
  private readonly completion = service(PathCompletion)
  private readonly paths = service(PathService)
  readonly day = this.modalInstance.data
  readonly imageUrl = this.paths.getPathDayImage(this.day.id)

  giveFeedback(isHelpful: boolean) {
    const { pathId, id: pathDayId } = this.day
    void this.completion.savePathsFeedBack({ pathId, pathDayId, isHelpful })
    this.modalInstance.close()
    if (isHelpful) setTimeout(() => this.rating.checkForRatingPrompt(), RATING_AFTER)
  }
}

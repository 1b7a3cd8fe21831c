import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { type CardHost, InfoCardStepper } from './infoCardStepper.ts'

/** The cards of an activity on a screen of their own. The last one completes it. */
export class InfoCardCtrl extends ScreenCtrl implements CardHost {
  private readonly completion = service(PathCompletion)
  private readonly paths = service(PathService)
  private readonly activity = this.paths.getPathDayActivityById(Number(this.state.params.activityId))
  readonly cards = new InfoCardStepper(this, { activity: this.activity })

  onFirstStepBack() {
    if (this.cards.activityJustCompleted) this.completion.checkLastPathDayActivity(this.activity!)
    this.leave()
  }

  onLastStepNext() {
    this.completion.finishActivity(this.activity!)
    this.leave()
  }

  private leave() {
    const navigation = service(NavigationService)
    const { pathId, pathDayId: dayId } = this.activity ?? {}
    if (pathId && dayId) navigation.goBackOr('app.path-day', { pathId, dayId })
    else navigation.goBack()
  }
}

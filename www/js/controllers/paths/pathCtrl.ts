import type { StateParams } from '../../app.routes.ts'
import { HomeworkService } from '../../clientservices/activities/homeworkService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import type { PathDay } from '../../clientservices/paths/path.ts'
import { canGoToDay, isDayComplete } from '../../clientservices/paths/pathRules.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

type Params = StateParams['app.path']

/** The days of a journey. */
export class PathCtrl extends ScreenCtrl<Params> {
  private readonly homework = service(HomeworkService)
  private readonly navigation = service(NavigationService)
  private readonly paths = service(PathService)
  private readonly pathId = Number(this.state.params.pathId)

  constructor(state: ScreenState<Params>) {
    super(state)
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
  }

  override entered() {
    // Without a network there is nothing to do here: the list opens, or the app says why it cannot.
    if (!service(Environment).isOnline()) void this.navigation.navigate('app.paths')
  }

  get path() {
    return this.paths.getPathById(this.pathId)
  }

  /** The first one that is open. */
  get nextDay() {
    return this.path?.pathDays.find((day) => !isDayComplete(day))
  }

  canGoToDay(day: PathDay) {
    return !!this.path && canGoToDay(this.path, day, !!this.homework.isPathDayHomework(day))
  }

  startDay(day: PathDay) {
    if (!this.canGoToDay(day))
      return service(GeneralService).showToast(t('PATH_DAY_NOT_UNLOCKED'), true, 'bottom')
    const homeworkId = this.homework.isPathDayHomework(day)?.id
    const { pathId, id: dayId } = day
    void this.navigation.navigate('app.path-day', { pathId, dayId, homeworkId, backState: 'app.path' })
  }

  goBack() {
    if (service(BackOverrideService).runBackButtonOverride()) return
    const backState = this.state.params.backState
    if (backState && this.navigation.backToState(backState, 0, true)) return
    void this.navigation.navigate('app.paths')
  }
}

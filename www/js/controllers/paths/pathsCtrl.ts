/*
 * Backs the list of journeys: it derives the visible ones from the path service, words the state
 * of each and counts its finished days, and leads on to one journey or back to the tools.
 */
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import type { GuidedPath } from '../../clientservices/paths/path.ts'
import { isDayComplete } from '../../clientservices/paths/pathRules.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** All journeys, each with how far the member has come. */
export class PathsCtrl extends ScreenCtrl {
  private readonly environment = service(Environment)
  private readonly navigation = service(NavigationService)
  private readonly pathService = service(PathService)

  readonly paths = this.derived(() => this.pathService.getPathContext().paths.filter(({ hidden }) => !hidden))

  override entered() {
    service(SkillsService).recreateTodaysActions()
  }

  getPathStatus({ id, complete }: GuidedPath) {
    // Tested first, so a finished journey never gets to the service's check. One that was not
    // begun has no label at all.
    if (complete) return t('COMPLETE')
    return this.pathService.isNotStartedPath(id) ? undefined : t('IN_PROGRESS')
  }

  getDaysDone({ pathDays }: GuidedPath) {
    return pathDays.filter(isDayComplete).length
  }

  startPath(pathId: number) {
    // Offline, a tap on a journey does nothing here.
    if (this.environment.isOnline()) void this.navigation.navigate('app.path', { pathId })
  }

  goBack() {
    void this.navigation.navigate('app.tools')
  }
}

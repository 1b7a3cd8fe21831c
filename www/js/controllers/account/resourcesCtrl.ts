import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** Help in a crisis. */
export class ResourcesCtrl extends ScreenCtrl {
  private readonly careTeam = service(CareTeamService)

  /** What the member's organisation recommends, or else numbers that anybody can call. Never nothing. */
  getPersonalizedResources() {
    return this.careTeam.getConnectionContext().resourceContent?.trim() || t('CRISIS_NUMBERS')
  }
}

import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { cleanMarkup } from '../../helpers/markup.ts'
import { t } from '../../texts.ts'

const NUMBER_LINK = /href="(tel|sms):[^"]*\d/
/** Nothing that could be an address or opening hours, such as a bare 911: rather a number twice than none. */
const NUMBER = /\b\d{3}\)?[ .-]*\d{3}[ .-]*\d{4}\b/

/** Help in a crisis. */
export class ResourcesCtrl extends ScreenCtrl {
  private readonly careTeam = service(CareTeamService)

  /** What the member's organisation recommends. Without any number in it, those follow that anybody can call. */
  getPersonalizedResources() {
    const own = cleanMarkup(this.careTeam.getConnectionContext().resourceContent ?? '')
    const words = own.replace(/<[^>]*>|&nbsp;/g, ' ').trim()
    if (!words) return t('CRISIS_NUMBERS')
    return NUMBER_LINK.test(own) || NUMBER.test(words) ? own : own + t('CRISIS_NUMBERS')
  }
}

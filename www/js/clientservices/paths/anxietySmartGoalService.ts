import { Service, service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { reportUnlessHttp } from '../core/httpReply.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { defineSmartGoalModal, reflectSmartGoalModal } from './modals.ts'
import type { PathDayActivity, SmartGoal } from './path.ts'

const ADDRESS = '/journey/anxiety/smartGoal'

/** The goal that a journey asks for early on, and looks back at later. Only the server keeps it. */
export class AnxietySmartGoalService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly overlays = service(OverlayService)

  /** Each records its activity, which completes that of the journey. */
  readonly defineSmartGoalModal = defineSmartGoalModal
  readonly reflectSmartGoalModal = {
    open: (activity: PathDayActivity) => void this.lookBack(activity),
    dismiss: () => reflectSmartGoalModal.dismiss(),
  }

  async getSmartGoal() {
    return (await this.authHttp.get<SmartGoal>(ADDRESS)).data
  }

  async createSmartGoal(goal: SmartGoal) {
    return (await this.authHttp.post<SmartGoal>(ADDRESS, goal, { sets: 'SMART goal' })).data
  }

  private async lookBack(activity: PathDayActivity) {
    try {
      const smartGoal = await this.overlays.loading.showForPromise(this.getSmartGoal())
      await reflectSmartGoalModal.show({ activity, smartGoal })
    } catch (error) {
      reportUnlessHttp(error, 'The goal of a journey cannot be shown')
      const tell = (template: string) => this.overlays.modalPopup.alert({ template })
      tellFailure(error, t('JOURNAL_ENTRY_CANNOT_BE_FOUND'), tell)
    }
  }
}

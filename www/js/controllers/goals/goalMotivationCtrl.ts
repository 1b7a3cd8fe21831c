import { AccountService } from '../../clientservices/account/accountService.ts'
import { GroupsService } from '../../clientservices/community/groupsService.ts'
import { isStale, reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** Why a goal matters: the answer goes to the member's hope board. */
export class GoalMotivationCtrl extends ModalCtrl {
  private readonly account = service(AccountService)
  private readonly groups = service(GroupsService)
  private readonly overlays = service(OverlayService)
  private readonly paths = service(PathService)
  text = ''
  posting = false
  posted = false

  async setGoalMotivation() {
    if (this.posting || !this.text) return
    this.posting = true
    try {
      await this.groups.createGroupPost(this.account.getAccountUser().user!.personalGroupId!, this.text)
      this.posted = true
      void this.account.setUserPreference('set_goal_motivation', true)
      // It reads the preference.
      this.paths.checkPathMotivationProgress()
    } catch (error) {
      if (isStale(error)) return
      reportUnlessHttp(error, 'A motivation cannot be posted')
      void this.overlays.showAlert(t('CREATE_POST_ERROR'))
    } finally {
      this.posting = false
    }
  }

  close() {
    this.modalInstance.close()
  }
}

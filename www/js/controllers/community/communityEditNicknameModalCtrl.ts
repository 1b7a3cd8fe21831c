import { AccountService } from '../../clientservices/account/accountService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { nicknameFault } from './nickname.ts'

/** The member's name in communities. */
export class CommunityEditNicknameModalCtrl extends ModalCtrl<undefined, string> {
  private readonly account = service(AccountService)
  private readonly profile = service(ProfileService)
  nickname = this.account.getAccountUser().user?.publicName ?? ''
  nicknameError?: string
  updatingNickname = false

  constructor(instance: ModalInstance<undefined, string>) {
    super(instance)
    this.watch(
      () => this.nickname,
      () => (this.nicknameError = undefined),
    )
  }

  async updatePublicNickname() {
    const nickname = this.nickname.trim()
    const fault = nicknameFault(nickname)
    this.nicknameError = fault && t(fault)
    if (fault || this.updatingNickname) return
    this.updatingNickname = true
    try {
      await this.profile.setPublicNickname(nickname)
      this.profile.updateLocalPublicNickname(nickname)
      this.modalInstance.close(nickname)
    } catch (error) {
      reportUnlessHttp(error, 'A nickname cannot be saved')
      this.nicknameError = t('UPDATE_NICKNAME_ERROR')
    } finally {
      this.updatingNickname = false
    }
  }

  closeNicknameModal() {
    this.modalInstance.dismiss()
  }
}

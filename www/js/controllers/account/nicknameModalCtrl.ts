import { AccountService } from '../../clientservices/account/accountService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** Changes the name with which the app greets the member. */
export class NicknameModalCtrl extends ModalCtrl {
  nickname = service(AccountService).getAccountUser().user?.name ?? ''
  nicknameError = ''
  isSaving = false

  async updateNickname() {
    this.nicknameError = this.nickname ? '' : t('GENERIC_ERROR_REQUIRED_FIELD')
    if (this.nicknameError) return
    this.isSaving = true
    try {
      await service(ProfileService).setNickname(this.nickname)
      this.modalInstance.close()
    } catch (error) {
      tellFailure(error, t('FIRST_NAME_ERROR'))
    }
    this.isSaving = false
  }

  closeNicknameModal() {
    this.modalInstance.dismiss()
  }
}

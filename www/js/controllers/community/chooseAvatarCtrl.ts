import { AccountService } from '../../clientservices/account/accountService.ts'
import { getUserAvatar } from '../../clientservices/account/avatars.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** The member's picture in communities. */
export class ChooseAvatarCtrl extends ModalCtrl {
  private readonly account = service(AccountService)

  get avatar() {
    return getUserAvatar(this.account.getAccountUser().user)
  }

  async setUserAvatar(letter: string) {
    try {
      await service(ProfileService).setAvatar(letter)
      this.modalInstance.close()
    } catch (error) {
      tellFailure(error, t('ERROR_UPDATING_AVATAR'))
    }
  }

  closeAvatarModal() {
    this.modalInstance.dismiss()
  }
}

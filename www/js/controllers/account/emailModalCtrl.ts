import { AccountService } from '../../clientservices/account/accountService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

const ADDRESS = /^[\w.!#$%&'*+/=?^`{|}~-]+@[a-z\d-]+(\.[a-z\d-]+)*$/i

/** Changes the address that the member signs in with. */
export class EmailModalCtrl extends ModalCtrl {
  private readonly account = service(AccountService)
  email = this.currentEmail
  emailError = ''
  isSaving = false

  /** A change whose reply got lost may have come with the news meanwhile. */
  private get currentEmail() {
    return this.account.getAccountUser().user?.email ?? ''
  }

  async editEmail() {
    if (this.email === this.currentEmail) return this.modalInstance.close()
    this.emailError = ADDRESS.test(this.email) ? '' : t('LOGIN_ERROR_INVALID_EMAIL')
    if (this.emailError) return
    this.isSaving = true
    try {
      await service(ProfileService).setEmailAddress(this.email)
      this.modalInstance.close()
    } catch (error) {
      tellFailure(error, t('UPDATE_EMAIL_ERROR'))
    }
    this.isSaving = false
  }

  close() {
    this.modalInstance.dismiss()
  }
}

import { AccountService } from '../../clientservices/account/accountService.ts'
import { getUserAvatar } from '../../clientservices/account/avatars.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { nicknameFault } from './nickname.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    nickname: { nickname: string; avatar: string }
  }
}

/** How others see the member in communities: name and picture. */
export class CommunityEditNicknameModalCtrl extends ModalCtrl<undefined, string> {
  private readonly account = service(AccountService)
  private readonly drafts = service(Drafts)
  private readonly profile = service(ProfileService)
  /** The phone had ended the app in the middle of it. */
  private readonly begun = this.drafts.get('nickname')
  private readonly before = getUserAvatar(this.account.getAccountUser().user)
  avatar = this.begun?.avatar ?? this.before
  nickname = this.begun?.nickname ?? this.account.getAccountUser().user?.publicName ?? ''
  nicknameError?: string
  updatingNickname = false

  constructor(instance: ModalInstance<undefined, string>) {
    super(instance)
    this.watch(
      () => this.nickname,
      () => (this.nicknameError = undefined),
    )
    this.watch(
      () => ({ nickname: this.nickname, avatar: this.avatar }),
      (begun) => this.drafts.keep('nickname', begun),
    )
    this.onEnd(() => this.drafts.drop('nickname'))
  }

  async updatePublicNickname() {
    const nickname = this.nickname.trim()
    const fault = nicknameFault(nickname)
    this.nicknameError = fault && t(fault)
    if (fault || this.updatingNickname) return
    this.updatingNickname = true
    try {
      await this.profile.setPublicNickname(nickname)
      service(MemberGroupsService).renameMember(this.account.getAccountUser().user?.publicName, nickname)
      this.profile.updateLocalPublicNickname(nickname)
      // Without the picture, the name is good enough to go on.
      if (this.avatar !== this.before)
        this.profile
          .setAvatar(this.avatar)
          .catch((error: unknown) => tellFailure(error, t('ERROR_UPDATING_AVATAR')))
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

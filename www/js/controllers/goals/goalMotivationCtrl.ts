import { AccountService } from '../../clientservices/account/accountService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { idFor, type SentText } from '../../clientservices/community/sentText.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { PathCompletion } from '../../clientservices/paths/pathCompletion.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    motivation: SentText & { text: string }
  }
}

/** Why a goal matters: the answer goes to the member's hope board. */
export class GoalMotivationCtrl extends ModalCtrl {
  private readonly account = service(AccountService)
  private readonly preferences = service(PreferencesService)
  private readonly drafts = service(Drafts)
  private readonly paths = service(PathCompletion)
  private readonly posts = service(PostsService)
  text = this.drafts.get('motivation')?.text ?? ''
  private sent: SentText = this.drafts.get('motivation') ?? { localId: crypto.randomUUID() }
  posting = false
  posted = false

  constructor(instance: ModalInstance) {
    super(instance)
    this.watch(
      () => this.text,
      () => this.keepDraft(),
    )
  }

  async setGoalMotivation() {
    const { text } = this
    if (this.posting || !text) return
    this.posting = true
    this.sent = idFor(text, this.sent)
    this.keepDraft()
    await this.drafts.store()
    try {
      const { personalGroupId } = this.account.getAccountUser().user!
      await this.posts.createGroupPost(personalGroupId!, text, [], this.sent)
      this.posted = true
      this.drafts.drop('motivation')
      void this.preferences.setUserPreference('set_goal_motivation', true)
      // It reads the preference.
      this.paths.checkPathMotivationProgress()
    } catch (error) {
      reportUnlessHttp(error, 'A motivation cannot be posted')
      tellFailure(error, t('CREATE_POST_ERROR'))
    } finally {
      this.posting = false
    }
  }

  close() {
    this.modalInstance.close()
  }

  private keepDraft() {
    this.drafts.keep('motivation', { ...this.sent, text: this.text })
  }
}

import { isComment, type PostOrComment } from '../../clientservices/community/groups.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

/** What is wrong with a post or a comment, in the member's words. */
export class ReportCtrl extends ModalCtrl<PostOrComment> {
  reason = ''
  /** The member worries about whoever wrote it. */
  referUser = false
  reportError?: string
  isSending = false

  constructor(instance: ModalInstance<PostOrComment>) {
    super(instance)
    this.watch(
      () => this.reason,
      () => (this.reportError = undefined),
    )
  }

  async report() {
    const reason = this.reason.trim()
    this.reportError = reason ? undefined : t('REPORT_POST_TEXT_ERROR')
    if (!reason || this.isSending) return
    this.isSending = true
    const posts = service(PostsService)
    const item = this.modalInstance.data
    try {
      if (isComment(item)) await posts.reportComment(item.id, reason, this.referUser)
      else await posts.reportPost(item.id, reason, this.referUser)
      this.modalInstance.close()
    } catch (error) {
      tellFailure(error, t('REPORT_POST_ERROR'))
    } finally {
      this.isSending = false
    }
  }

  closeReportModal() {
    this.modalInstance.dismiss()
  }
}

import { CreatePostModalCtrl } from '../createPostModalCtrl.ts'

/** The window in which a member changes one of their comments. */
export class EditCommentCtrl extends CreatePostModalCtrl {
  /** From now on, the window asks before it closes. */
  didEditComment() {
    this.editor.editedPost = true
  }

  checkForEditClose() {
    return this.editor.checkClosePost()
  }

  updateComment() {
    return this.editor.createCommunityPost()
  }

  closeEditCommentModal() {
    this.closeEditor(false)
  }
}

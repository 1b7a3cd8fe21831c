import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { PostEditor, type PostEditorHost, type PostToWrite } from './postEditor.ts'

/** The window in which a post for a community is written or changed. */
export class CreatePostModalCtrl extends ModalCtrl<PostToWrite> implements PostEditorHost {
  readonly editor: PostEditor

  constructor(instance: ModalInstance<PostToWrite>) {
    super(instance)
    this.editor = this.part(PostEditor, this, instance.data)
    this.onBackButton(BACK_PRIORITY.modalPopup, () => void this.editor.checkClosePost())
  }

  closeEditor(isSaved: boolean) {
    if (isSaved) this.modalInstance.close()
    else this.modalInstance.dismiss()
  }
}

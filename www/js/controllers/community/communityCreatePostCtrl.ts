import type { GroupPost } from '../../clientservices/community/groups.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { PostEditor, type PostEditorHost } from './postEditor.ts'

/** The same as the window, on a page: with a screen reader, the keyboard of Android would close there. */
export class CommunityCreatePostCtrl extends ScreenCtrl implements PostEditorHost {
  readonly editor: PostEditor

  constructor(state: ScreenState) {
    super(state)
    const { post, groupId } = state.params as { post?: GroupPost; groupId: number }
    const group = service(MemberGroupsService).getGroupImmediate(groupId) ?? { id: Number(groupId) }
    this.editor = this.part(PostEditor, this, { group, item: post })
  }

  closeEditor() {
    service(ShellService).goBack()
  }
}

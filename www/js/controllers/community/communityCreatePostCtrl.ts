import type { GroupPost } from '../../clientservices/community/groups.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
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

  /** After a reload, nothing tells where it was to go. What was written waits for the next post there. */
  override beforeEnter() {
    if (!this.editor.group.id)
      void service(NavigationService).navigate('app.communities', {}, { replace: true })
  }

  closeEditor() {
    service(ShellService).goBack()
  }
}

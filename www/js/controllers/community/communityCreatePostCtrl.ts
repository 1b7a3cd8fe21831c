import type { StateParams } from '../../app.routes.ts'
import { MemberGroupsService } from '../../clientservices/community/memberGroupsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { PostEditor, type PostEditorHost } from './postEditor.ts'

type Params = StateParams['app.communities-create-post']

/** The same as the window, on a page: with a screen reader, the keyboard of Android would close there. */
export class CommunityCreatePostCtrl extends ScreenCtrl<Params> implements PostEditorHost {
  readonly editor: PostEditor

  constructor(state: ScreenState<Params>) {
    super(state)
    const { post, groupId: id } = state.params
    const group = service(MemberGroupsService).getGroupImmediate(id ?? 0) ?? { id: id ?? 0 }
    this.editor = this.part(PostEditor, this, { group, item: post ?? undefined })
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

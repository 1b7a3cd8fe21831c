import { Service, service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { AccessibilityService } from '../core/accessibilityService.ts'
import { Drafts } from '../core/drafts.ts'
import { Environment } from '../core/environmentService.ts'
import { GeneralService } from '../core/generalService.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { chooseStep } from './chooseStep.ts'
import { createPost } from './createPost.ts'
import { isComment, type Group, type PostOrComment } from './groups.ts'
import { createPostModal } from './modals.ts'
import { PostsService } from './postsService.ts'
import { idFor } from './sentText.ts'
import { SocialGates } from './socialGates.ts'

/** There, members share steps that they have done. */
const GOALS_COMMUNITY = 3

/** The ways to a new post in a community, and to another text for one of the member's own. */
export class PostWriting extends Service {
  private readonly gates = service(SocialGates)
  private readonly overlays = service(OverlayService)

  /** Answers whether one was posted. On a page of its own, that page tells. */
  async showCreatePost(group: Group): Promise<boolean> {
    if (this.gates.checkOfflineMode() || !(await this.gates.hasNickname())) return false
    if (!(await this.gates.hasValidEmail()) || this.gates.checkBanned()) return false
    if (!service(PostsService).canCreatePublicGroupPost(group)) {
      void this.overlays.showAlert(t('CREATE_POST_COOLOFF_ERROR'))
      return false
    }
    return group.id === GOALS_COMMUNITY ? this.shareStep(group) : this.openEditor(group)
  }

  /** Others have answered to what stands there: then it stays. */
  async editPost(item: PostOrComment, group: Partial<Group> = {}): Promise<boolean> {
    if (!isComment(item) && item.comments > 0) {
      service(GeneralService).showToast(t('CANNOT_EDIT_POST_MSG'), false, 'center')
      return false
    }
    return this.openEditor({ ...group, id: item.groupId }, item)
  }

  private async openEditor(group: Pick<Group, 'id'> & Partial<Group>, item?: PostOrComment) {
    // In a window, the keyboard would close at once there.
    if (service(Environment).isAndroid() && service(AccessibilityService).usingScreenReader) {
      const params = { post: item, isComment: !!item && isComment(item), groupId: group.id }
      void service(NavigationService).navigate('app.communities-create-post', params)
      return false
    }
    return createPostModal.open({ group, item }).then(
      () => true,
      () => false,
    )
  }

  private async shareStep(group: Group) {
    const step = await chooseStep()
    if (!step) return false
    const drafts = service(Drafts)
    const [place, text] = [`post ${group.id}`, step.title] as const
    // After a failure, the same step goes out as the same post.
    const sent = idFor(text, drafts.get(place))
    drafts.keep(place, { ...sent, text })
    await drafts.store()
    try {
      await createPost({ group, text, sharingData: { Experiment: step }, localId: sent.localId })
      drafts.drop(place)
      return true
    } catch (error) {
      tellFailure(error, t('CREATE_POST_ERROR'))
      return false
    }
  }
}

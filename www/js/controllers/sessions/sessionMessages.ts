/*
 * Joins a post list, a message composer and chat updates for one group, and serves as host to the
 * latter two. A message passes the gates, is created as a post, and is then reported to the
 * updates. Its localId ties these steps together: it goes out with the post, and hasArrived later
 * looks for it among the loaded posts.
 */
import { createPostInternal } from '../../clientservices/community/createPost.ts'
import type { GroupPost } from '../../clientservices/community/groups.ts'
import { PostActions } from '../../clientservices/community/postActions.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { ChatUpdates, type ChatHost } from '../community/chatUpdates.ts'
import { MessageComposer, type ComposerHost } from '../community/messageComposer.ts'
import { PostList } from '../community/postList.ts'
import { getPostTitle } from '../community/postText.ts'

/** The member's chat with their therapist or coach, open beside the picture of a session. */
export class SessionMessages extends Controller implements ChatHost, ComposerHost {
  private readonly actions = service(PostActions)
  private readonly gates = service(SocialGates)
  readonly list: PostList = this.part(PostList)
  readonly composer = this.part(MessageComposer, this)
  readonly updates = this.part(ChatUpdates, this)

  constructor(groupId: number) {
    super()
    // Group 12 is opened as `chat 12`, so two groups never share a name in the composer.
    this.composer.open(`chat ${groupId}`)
    void this.list.open(groupId)
    this.watch(
      () => this.composer.hasPostText(),
      (hasText) => this.updates.inputChanged(hasText),
    )
  }

  isPostOwner(post: Pick<GroupPost, 'creatorId'>) {
    return this.actions.isPostOwner(post)
  }

  isUnderWay(localId?: string) {
    return this.composer.isUnderWay(localId)
  }

  getPostTitle(post: GroupPost) {
    return getPostTitle(post)
  }

  async sendMessage(text: string, localId: string) {
    const { group } = this.list
    // False means that nothing was sent, because the group is not loaded or a gate refused. A
    // failing createPostInternal rejects instead.
    if (!group || this.gates.checkOfflineMode() || !(await this.gates.hasValidEmail())) return false
    await createPostInternal({ group, text, localId })
    this.updates.messageSent()
    return true
  }

  async hasArrived(localId: string) {
    // Without catching up first, a post that the server has but this list lacks would count as not
    // arrived.
    await this.list.posts.catchUp()
    return this.list.posts.entries.some((post) => post.localId === localId)
  }
}

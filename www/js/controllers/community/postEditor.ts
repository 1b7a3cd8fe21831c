import { createPost } from '../../clientservices/community/createPost.ts'
import { isComment, type Group, type PostOrComment } from '../../clientservices/community/groups.ts'
import { changePost } from '../../clientservices/community/postEvents.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { idFor } from '../../clientservices/community/sentText.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'

/** Where a post is written: a window, or a page of its own. */
export interface PostEditorHost {
  closeEditor(isSaved: boolean): void
}

export interface PostToWrite {
  group: Pick<Group, 'id'> & Partial<Group>
  /** The member's own, to be changed. Without it, a new post is written. */
  item?: PostOrComment
}

const COMMUNITY_POST_MAX_LENGTH = 500
const COMMENT_MAX_LENGTH = 512

/** A post for a community, or another text for one of the member's posts or comments. */
export class PostEditor extends Controller {
  private readonly drafts = service(Drafts)
  private readonly posts = service(PostsService)
  private readonly host: PostEditorHost
  readonly group: PostToWrite['group']
  readonly item?: PostOrComment
  postText: string
  /** The member has changed the text. */
  editedPost = false
  submittingCommunityPost = false
  localId: string = crypto.randomUUID()
  sentText?: string
  private readonly place: `post ${number}` | `edited ${'post' | 'comment'} ${number}`

  constructor(host: PostEditorHost, { group, item }: PostToWrite) {
    super()
    this.host = host
    this.group = group
    this.item = item
    this.place = item ? `edited ${isComment(item) ? 'comment' : 'post'} ${item.id}` : `post ${group.id}`
    const draft = this.drafts.get(this.place)
    this.postText = draft?.text ?? item?.title ?? ''
    if (draft) Object.assign(this, { ...draft, editedPost: true })
    this.watch(
      () => this.postText,
      () => this.onPostChange(),
    )
    // It was closed while its post was on the way.
    void this.posts.sending[this.localId]?.then((hasArrived) => {
      if (hasArrived && !this.submittingCommunityPost) this.close()
    })
  }

  get isEditing() {
    return !!this.item
  }

  get title(): TextKey {
    if (!this.item) return 'COMMUNITY_POST_TITLE'
    return isComment(this.item) ? 'EDIT_COMMENT' : 'EDIT_COMMUNITY_POST'
  }

  /** What the server takes. */
  get maxLength() {
    return this.item && isComment(this.item) ? COMMENT_MAX_LENGTH : COMMUNITY_POST_MAX_LENGTH
  }

  /** Below 0 it is too long. */
  get postRemainingCharacters() {
    return this.maxLength - this.postText.trim().length
  }

  get postMaxLengthError() {
    return this.postRemainingCharacters < 0
  }

  /** What is wrong with the text, or nothing. */
  get error(): TextKey | undefined {
    if (this.submittingCommunityPost) return undefined
    if (this.postMaxLengthError) return 'CREATE_POST_LENGTH_ERROR'
    return this.editedPost && !this.postText.trim() ? 'CREATE_POST_TEXT_ERROR' : undefined
  }

  get canBeSent() {
    return !!this.postText.trim() && !this.postMaxLengthError && !this.submittingCommunityPost
  }

  async createCommunityPost() {
    if (!this.canBeSent) return
    Object.assign(this, idFor(this.postText.trim(), this))
    this.submittingCommunityPost = true
    const hasArrived = await this.posts.sendOnce(this.localId, () => this.send())
    this.submittingCommunityPost = false
    if (hasArrived) this.close()
  }

  /** Unless the member has begun the next one. */
  private close() {
    if (!this.hasEnded && this.postText.trim() === this.sentText) this.host.closeEditor(true)
  }

  /** Answers whether the server has it. If not, the member has been told. */
  private async send() {
    try {
      await this.save(this.postText.trim())
    } catch (error) {
      const isAnswered = error instanceof HttpFailure && error.status === 409
      tellFailure(error, t(isAnswered ? 'CANNOT_EDIT_POST_MSG' : 'CREATE_POST_ERROR'))
      return false
    }
    // The member may have left, and begun the next one.
    if (this.drafts.get(this.place)?.text === this.postText) this.drafts.drop(this.place)
    return true
  }

  /**
   * The member wants to leave. What they have written is not lost without a question; what is being sent goes on its
   * way, and its words stay here until the server has them.
   */
  async checkClosePost() {
    if (this.submittingCommunityPost) return this.host.closeEditor(false)
    if (this.editedPost && !(await service(OverlayService).confirmLeaving())) return
    this.drafts.drop(this.place)
    this.host.closeEditor(false)
  }

  private async save(text: string) {
    const { group, item } = this
    this.keepDraft()
    await this.drafts.store()
    if (!item) return void (await createPost({ group, text, localId: this.localId }))
    if (!isComment(item)) {
      const { groupId: id, id: postId } = item
      return void (await createPost({ group: { id, groupType: group.groupType }, text, postId }))
    }
    await this.posts.editComment(item.id, text)
    changePost(item, { title: text })
  }

  private onPostChange() {
    this.editedPost = true
    this.keepDraft()
  }

  private keepDraft() {
    const { place, postText: text, localId, sentText } = this
    if (text) this.drafts.keep(place, { text, localId, sentText })
    else this.drafts.drop(place)
  }
}

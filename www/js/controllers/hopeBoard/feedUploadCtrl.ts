import { createPost, type SharingData } from '../../clientservices/community/createPost.ts'
import type { Group, GroupPost } from '../../clientservices/community/groups.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { idFor, type SentText } from '../../clientservices/community/sentText.ts'
import { SocialGates } from '../../clientservices/community/socialGates.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { TokenService } from '../../clientservices/core/tokenService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { menu } from '../../overlays/menu.ts'
import { pictures } from '../../platform/pictures.ts'
import { uploads } from '../../platform/uploads.ts'
import { t } from '../../texts.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    'hope board': SentText & { text: string }
  }
}

export interface HopePost {
  group: Pick<Group, 'id' | 'groupType'>
  /** To be changed. */
  post?: GroupPost
  /** Of that post: it stays as it is. */
  postImage?: string
  /** To begin with, handed in from elsewhere. */
  text?: string
  /** The address of a picture on the web. */
  imageUrl?: string
  /** The server has it, maybe after the member has left the window. */
  onSaved: (post: GroupPost) => void
}

export const FEED_POST_MAX_LENGTH = 512

/** Puts words, a picture or both on the hope board. All of it stays here until the server has it. */
export class FeedUploadCtrl extends ModalCtrl<HopePost> {
  private readonly drafts = service(Drafts)
  private readonly overlays = service(OverlayService)
  private readonly posts = service(PostsService)
  private readonly tokens = service(TokenService)
  readonly post = this.modalInstance.data.post
  readonly postImage = this.modalInstance.data.postImage
  postText: string
  /** Its address, to be shown. */
  newImage = this.modalInstance.data.imageUrl
  /** The camera or the library is open. */
  addingPic = false
  didEdit: boolean
  uploading = false
  /** Of the picture. */
  percentage = 0
  submittingPost = false
  private readonly place: 'hope board' | `edited post ${number}`
  localId: string
  sentText?: string
  /** From this window: better words for it take its place. */
  private hasGoneOut = false
  /** What the address shows, where it comes from this device. */
  private picture?: Blob
  /** Where the picture lies already, after a post that did not arrive. */
  private uploadedTo?: string

  constructor(instance: ModalInstance<HopePost>) {
    super(instance)
    const { post, text } = instance.data
    this.place = post ? `edited post ${post.id}` : 'hope board'
    const draft = this.drafts.get(this.place)
    this.postText = post ? (draft?.text ?? post.title) : [draft?.text, text].filter(Boolean).join('\n\n')
    this.localId = draft?.localId ?? crypto.randomUUID()
    this.sentText = draft?.sentText
    this.didEdit = !!draft || !!this.newImage
    this.watch(
      () => this.postText,
      () => this.inputChanged(),
    )
    this.onEnd(() => this.forgetPicture())
    this.onBackButton(BACK_PRIORITY.modalPopup, () => void this.checkForCloseModal())
    if (!text) this.followLast(this.localId)
  }

  get isEditing() {
    return !!this.post
  }

  get remainingCharacters() {
    return FEED_POST_MAX_LENGTH - this.postText.trim().length
  }

  get canBeSent() {
    const mayBeEmpty = !this.isEditing || !!this.postImage
    return !this.submittingPost && this.remainingCharacters >= 0 && (mayBeEmpty || !!this.postText)
  }

  getButtonText() {
    if (this.uploading) return `${t('UPLOADING')} ${this.percentage}%`
    return t(this.isEditing ? 'UPDATE' : 'PUT_ON_HOPE_BOARD')
  }

  getPicture() {
    this.overlays.actionSheet.show({
      titleText: t('ADD_TO_PERSONAL_FEED'),
      cancelText: t('CANCEL'),
      ...menu([
        { text: t('TAKE_PICTURE'), icon: 'camera', run: () => this.takePicture(pictures.take) },
        { text: t('PICK_FROM_LIBRARY'), icon: 'image', run: () => this.takePicture(pictures.choose) },
      ]),
    })
  }

  async clearPicture() {
    if (await this.overlays.confirmDeletion(t('REMOVE_PICTURE_CONFIRM'), 'REMOVE')) this.forgetPicture()
  }

  /** Untouched words from elsewhere are not posted. */
  async submitPost() {
    if (!this.didEdit) return this.modalInstance.dismiss()
    if (this.addingPic) return void this.overlays.showAlert(t('WAIT_FOR_UPLOAD'))
    const isEmpty = !this.postText && !this.newImage && !this.postImage
    if (isEmpty || this.submittingPost || service(SocialGates).checkOfflineMode()) return
    this.nameWhatIsSent()
    this.submittingPost = true
    const hasArrived = await this.posts.sendOnce(this.localId, () => this.send())
    this.submittingPost = false
    if (hasArrived) this.modalInstance.close()
  }

  private nameWhatIsSent() {
    const text = this.postText.trim()
    // What is on its way has a picture of its own, or none.
    if (this.newImage && this.posts.sending[this.localId]) this.sentText = undefined
    Object.assign(this, this.hasGoneOut ? { sentText: text } : idFor(text, this))
    this.hasGoneOut = true
    this.keepDraft()
  }

  /** The window was closed while its post was on the way. It is needed no more when that has arrived. */
  private followLast(localId: string) {
    void this.posts.sending[localId]?.then((hasArrived) => {
      const isUntouched = localId === this.localId && this.postText.trim() === this.sentText
      if (hasArrived && isUntouched && !this.newImage) this.modalInstance.close()
    })
  }

  /** Answers whether the server has it. If not, the member has been told. */
  private async send() {
    const { session } = this.tokens
    try {
      const sharingData = await this.sendPicture()
      // The picture may have taken longer than the member's session.
      if (!sharingData || session !== this.tokens.session) return false
      await this.createPost(sharingData)
      return true
    } catch (error) {
      tellFailure(error, t('CREATE_POST_ERROR'))
      return false
    }
  }

  /** What is being sent goes on its way, and its words stay here until the server has them. */
  async checkForCloseModal() {
    if (this.submittingPost) return this.modalInstance.dismiss()
    if (this.didEdit && !(await this.overlays.confirmLeaving())) return
    this.drafts.drop(this.place)
    this.modalInstance.dismiss()
  }

  private inputChanged() {
    this.didEdit = true
    this.keepDraft()
  }

  private keepDraft() {
    const { place, postText: text, localId, sentText } = this
    if (text || this.isEditing) this.drafts.keep(place, { text, localId, sentText })
    else this.drafts.drop(place)
  }

  private async takePicture(take: () => Promise<Blob | undefined>) {
    this.addingPic = true
    const picture = await take()
    this.addingPic = false
    if (!picture || this.hasEnded) return
    this.forgetPicture()
    Object.assign(this, { picture, newImage: URL.createObjectURL(picture), didEdit: true })
  }

  private forgetPicture() {
    if (this.picture) URL.revokeObjectURL(this.newImage!)
    Object.assign(this, { picture: undefined, newImage: undefined, uploadedTo: undefined })
  }

  /** Answers what goes with the post. Nothing when the picture has not arrived: the member has been told. */
  private async sendPicture(): Promise<SharingData | undefined> {
    const { picture, newImage } = this
    if (!newImage) return {}
    if (!picture) return { Image: { url: newImage, isOnTheWeb: true } }
    this.uploadedTo ??= await this.upload(picture)
    return this.uploadedTo === undefined ? undefined : { Image: { url: this.uploadedTo } }
  }

  private async upload(picture: Blob) {
    const { session } = this.tokens
    Object.assign(this, { uploading: true, percentage: 0 })
    try {
      const { url } = await this.posts.getBinaryURL('jpeg')
      const headers = { 'Content-Type': 'image/jpeg', 'x-amz-server-side-encryption': 'AES256' }
      const hasArrived = await uploads.put(url, picture, headers, (share) => {
        if (share * 100 > this.percentage + 2) this.percentage = Math.round(share * 100)
      })
      if (hasArrived) return url
      if (session === this.tokens.session) void this.overlays.showAlert(t('PICTURE_UPLOAD_ERROR'))
    } catch (error) {
      tellFailure(error, t('GENERIC_ERROR'))
    } finally {
      this.uploading = false
    }
    return undefined
  }

  private async createPost(sharingData: SharingData) {
    const { group, post, onSaved } = this.modalInstance.data
    const text = this.postText.trim()
    const saved = await createPost({
      group,
      text,
      sharingData,
      postId: post?.id,
      localId: this.localId,
    })
    if (this.drafts.get(this.place)?.text === this.postText) this.drafts.drop(this.place)
    onSaved(saved)
  }
}

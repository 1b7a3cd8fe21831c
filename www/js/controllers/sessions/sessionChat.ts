import type { GroupPost } from '../../clientservices/community/groups.ts'
import { idFor, type SentText } from '../../clientservices/community/sentText.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { isStale, reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { CoachChatService, type SessionFrame } from '../../clientservices/sessions/coachChatService.ts'
import type { Reaction, SessionEmoji } from '../../clientservices/sessions/recordings.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    [session: `session ${number}`]: SentText & { text: string }
  }
}

const newId = (): SentText => ({ localId: crypto.randomUUID() })

/** Beside the picture of a group session: the pinned message, reactions, and what the member writes to the coach. */
export class SessionChat extends Controller {
  private readonly chat = service(CoachChatService)
  private readonly drafts = service(Drafts)
  private readonly general = service(GeneralService)
  private groupId = 0
  pinnedMessage?: GroupPost
  receivedEmoji?: SessionEmoji
  /** In the field. */
  message = ''
  /** On their way, in their order. */
  private waiting: string[] = []
  /** That of a message that has failed, for the same words once more. */
  private sent = newId()
  private isFollowed = false
  private readonly shown = new Set<number>()

  constructor() {
    super()
    this.watch(
      () => this.message,
      () => this.keepDraft(),
    )
  }

  /** From now on the member can write. */
  open(groupId: number) {
    this.groupId = groupId
    const { text, ...sent } = this.drafts.get(`session ${groupId}`) ?? { text: '', ...newId() }
    Object.assign(this, { message: text, sent })
  }

  /** What the coach pins, and how the others react. Once more, when it could not be had. */
  async follow() {
    if (this.isFollowed) return
    this.isFollowed = true
    try {
      const group = await this.chat.getGroupSessionChatGroup(this.groupId)
      const read = () => this.readPinnedMessage()
      this.onEnd(this.chat.createWebsocket(group, { frame: (frame) => this.take(frame), catchUp: read }))
    } catch (error) {
      this.isFollowed = false
      reportUnlessHttp(error, 'The chat of a group session cannot be followed')
    }
  }

  /** One after the other. What does not arrive comes back into the field, before what stands there by then. */
  async sendMessage(message: string) {
    this.waiting.push(message)
    if (this.waiting.length > 1) return
    while (this.waiting.length > 0) await this.sendFirst()
  }

  async sendEmoji(name: Reaction) {
    try {
      this.float(await this.chat.sendRESTEmoji(this.groupId, name))
      service(AccessibilityService).speak(t(`ARIA_EMOJI_${name}`))
    } catch (error) {
      tellFailure(error, t('REACTION_SENDING_FAILED'), (text) => this.general.showToast(text))
    }
  }

  private async sendFirst() {
    const text = this.waiting[0]!
    this.sent = idFor(text, this.sent)
    this.keepDraft()
    try {
      await this.chat.sendRESTMessage(this.groupId, text, this.sent.localId)
      this.sent = newId()
      this.waiting.shift()
      this.keepDraft()
    } catch (error) {
      this.waiting.shift()
      // Signed out: nothing more is sent, or kept.
      if (isStale(error)) return void (this.waiting = [])
      this.message = [text, this.message].filter(Boolean).join(' ')
      tellFailure(error, t('MESSAGE_SENDING_FAILED'), (text) => this.general.showToast(text))
    }
  }

  /** Also of what arrives after the member has left. */
  private keepDraft() {
    const text = [...this.waiting, this.message].join(' ').trim()
    if (text) this.drafts.keep(`session ${this.groupId}`, { text, ...this.sent })
    else this.drafts.drop(`session ${this.groupId}`)
  }

  private take(frame: SessionFrame) {
    if (frame.emojiType) this.float(frame as SessionEmoji)
    const post = frame.groupPosts?.[0]
    if (post?.pinned) this.pinnedMessage = post
    else if (post?.pinned === false && post.id === this.pinnedMessage?.id) this.pinnedMessage = undefined
  }

  private async readPinnedMessage() {
    const before = this.pinnedMessage
    const pinned = await this.chat.getPinnedMessage(this.groupId)
    // What came meanwhile is newer.
    if (before === this.pinnedMessage) this.pinnedMessage = pinned || undefined
  }

  /** One's own comes by the reply and over the socket. */
  private float(emoji: SessionEmoji) {
    if (this.shown.has(emoji.id)) return
    this.shown.add(emoji.id)
    this.receivedEmoji = emoji
  }
}

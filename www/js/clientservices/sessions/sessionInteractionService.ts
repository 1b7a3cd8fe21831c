import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { Environment } from '../core/environmentService.ts'
import type { SessionInteraction } from './recordings.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:emojiInteraction': SessionInteraction
    'event:pinnedMessageActionInteraction': Pick<SessionInteraction, 'type' | 'content'>
    'event:clearEmojiInteractions': undefined
  }
}

/** Of an element's `readyState`. */
const HAS_FIRST_PICTURE = 2

/** Tells what happened in a recorded session, at the moments of its film at which it did. */
export class SessionInteractionService extends Service {
  private readonly isIos = service(Environment).isIos()
  private interactions: readonly SessionInteraction[] = []
  private video?: HTMLVideoElement
  private listening = new AbortController()
  private timer?: ReturnType<typeof setTimeout>
  /** The next interaction to tell of. */
  private progressIndex = 0
  /** Milliseconds into the film, when it last started or stopped. */
  private currentTime = 0
  private isPlaying = false
  /** It has stopped, or has to wait for data, since it last started. */
  private hasPaused = false
  /** On iOS only this says that the film moves, and not that it "plays". */
  private canPlay = false

  /** The interactions are in the order of their positions. */
  initSession(video: HTMLVideoElement, interactions: readonly SessionInteraction[] = []) {
    this.clean()
    this.video = video
    this.interactions = interactions
    this.listening = new AbortController()
    if (video.readyState >= HAS_FIRST_PICTURE) this.attachListeners(video)
    else this.listen('loadeddata', () => this.attachListeners(video))
  }

  clean() {
    this.clearPinnedMessage()
    this.clearEmojiInteractions()
    clearTimeout(this.timer)
    this.listening.abort()
    const idle = { interactions: [], progressIndex: 0, currentTime: 0, video: undefined }
    Object.assign(this, { ...idle, isPlaying: false, hasPaused: false, canPlay: false })
  }

  private attachListeners(video: HTMLVideoElement) {
    const position = () => video.currentTime * 1000
    this.listen('playing', () => {
      if (!this.isIos || this.canPlay) this.onVideoPlay(position())
    })
    this.listen('pause', () => this.onVideoPause(position()))
    this.listen('seeking', () => {
      if (this.hasPaused) return
      clearTimeout(this.timer)
      this.clearPinnedMessage()
      this.clearEmojiInteractions()
    })
    // The buttons that skip on iOS neither pause nor play.
    this.listen('seeked', () => {
      if (this.isIos && !this.hasPaused && this.isPlaying && this.canPlay) this.onVideoPlay(position())
    })
    this.listen('waiting', () => {
      this.canPlay = false
      this.clearEmojiInteractions()
      this.onVideoPause(position())
    })
    this.listen('canplaythrough', () => {
      this.canPlay = true
      // It also follows a seek while the film rests.
      if (this.isIos && !this.isPlaying && !video.paused) this.onVideoPlay(position())
    })
  }

  private listen(event: keyof HTMLMediaElementEventMap, handler: () => void) {
    this.video!.addEventListener(event, handler, { signal: this.listening.signal })
  }

  private onVideoPlay(position: number) {
    if (this.interactions.length === 0) return
    clearTimeout(this.timer)
    Object.assign(this, { hasPaused: false, isPlaying: true, currentTime: position })
    this.synchronize()
    this.wait((this.interactions[this.progressIndex]?.position ?? Infinity) - position)
  }

  private onVideoPause(position: number) {
    clearTimeout(this.timer)
    Object.assign(this, { hasPaused: true, isPlaying: false, currentTime: position })
  }

  /** Goes on from where the film is, with the message that was pinned there. */
  private synchronize() {
    const nearest = this.findClosestInteraction()
    this.progressIndex = this.interactions[nearest]!.position >= this.currentTime ? nearest : nearest + 1
    const pin = this.interactions.slice(0, this.progressIndex).findLast(({ type }) => type !== 'EMOJI')
    if (pin) this.handleInteraction(pin)
    else this.clearPinnedMessage()
  }

  /** Of two that are equally near, the earlier one. */
  private findClosestInteraction() {
    const distances = this.interactions.map(({ position }) => Math.abs(position - this.currentTime))
    return distances.indexOf(Math.min(...distances))
  }

  private wait(delay: number) {
    if (delay < Infinity) this.timer = setTimeout(() => this.onProgress(), Math.round(delay))
  }

  private onProgress() {
    if (!this.isPlaying) return
    const interaction = this.interactions[this.progressIndex]!
    this.handleInteraction(interaction)
    const next = this.interactions[++this.progressIndex]
    if (next) this.wait(next.position - interaction.position)
  }

  private handleInteraction(interaction: SessionInteraction) {
    if (interaction.type === 'EMOJI') broadcast('event:emojiInteraction', interaction)
    else if (['MESSAGE_PINNED', 'MESSAGE_UNPINNED'].includes(interaction.type))
      broadcast('event:pinnedMessageActionInteraction', interaction)
  }

  private clearPinnedMessage() {
    broadcast('event:pinnedMessageActionInteraction', { type: 'MESSAGE_UNPINNED' })
  }

  private clearEmojiInteractions() {
    broadcast('event:clearEmojiInteractions')
  }
}

import { markRaw } from 'vue'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { AudioCardService } from '../../clientservices/media/audioCardService.ts'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { t } from '../../texts.ts'

const TICK = 100

interface Lesson {
  url: string
  /** For the lock screen. */
  title: string
  /** It was heard to its end. Behind a locked screen, this waits until the member is back. */
  onOver: () => void
  /** There is nothing in the file. */
  onEmpty?: () => void
  /** It cannot be played. The member has been told. */
  onFailed?: () => void
}

/** Plays one sound, also under a locked screen, and tells how far it is. */
export class LessonPlayer extends Controller {
  private readonly general = service(GeneralService)
  private readonly lockScreen = service(AudioCardService)
  private readonly media = service(MediaService)
  private readonly lesson: Lesson
  private player?: AudioPlayer
  private following?: ReturnType<typeof setInterval>
  private isOver = false
  private isAppPaused = false
  private hasEndedMeanwhile = false
  /** Nothing before the first play, and after a failure. */
  status?: 'loading' | PlayerStatus
  /** In whole seconds; 0 until they are known. */
  position = 0
  duration = 0

  constructor(lesson: Lesson) {
    super()
    this.lesson = lesson
    this.onEnd(() => this.clear())
    this.on('event:appPaused', () => (this.isAppPaused = true))
    this.on('event:appResumed', () => {
      this.isAppPaused = false
      if (this.hasEndedMeanwhile) this.tellOver()
    })
  }

  get isLoading() {
    return this.status === 'loading' || this.status === 'starting'
  }

  get isPlaying() {
    return this.status === 'running'
  }

  /** From 0 to 1, in steps of a hundredth. */
  get progress() {
    return this.media.getMediaProgress(this.player)
  }

  /** Such as "0:42 / 1:30". */
  get time() {
    const [position, duration] = [this.position, this.duration].map((seconds) =>
      this.general.getTimeDisplay(seconds, true),
    )
    if (!this.duration) return ''
    return this.position ? `${position} / ${duration}` : duration!
  }

  /** Also for the lock screen. Only a start needs the network. */
  readonly toggle = () => {
    if (this.isPlaying) this.pause()
    else if (!this.isLoading && requireNetwork('PATH_OFFLINE_WARNING')) this.play()
  }

  pause() {
    this.player?.pause()
  }

  private play() {
    this.player ??= this.open()
    if (!this.player) return
    if (this.status === 'stopped') this.player.seekTo(0)
    this.isOver = false
    this.showCard()
    this.player.play({ playAudioWhenScreenIsLocked: true })
  }

  /** The card belongs to what plays now. */
  private showCard() {
    const { lockScreen, toggle } = this
    if (lockScreen.isCardOf(toggle)) return
    lockScreen.destroyNotificationCard()
    lockScreen.setupNotificationCard(this.lesson.title, toggle, () => this.isPlaying)
  }

  private open() {
    const player = this.media.loadMedia(this.lesson.url, (status) => this.follow(status))
    if (player) this.status = 'loading'
    return player && markRaw(player)
  }

  private follow(status: PlayerStatus) {
    this.status = status
    if (this.lockScreen.isCardOf(this.toggle)) this.lockScreen.updateCardControl(this.isPlaying)
    clearInterval(this.following)
    if (this.isPlaying) this.following = setInterval(() => this.readTime(), TICK)
    if (this.isPlaying && this.player!.getDuration() === 0) this.lesson.onEmpty?.()
    if (status === 'none') this.giveUp()
    if (status === 'stopped') this.finish()
  }

  private readTime() {
    const [position, duration] = [this.player!.getCurrentPosition(), this.player!.getDuration()]
    // Below 0 it is not known yet.
    if (duration <= 0) return
    this.duration = Math.round(duration)
    this.position = Math.floor(position)
    if (position >= duration) this.finish()
  }

  private finish() {
    if (this.isOver) return
    this.isOver = true
    this.position = this.duration
    if (this.isAppPaused) this.hasEndedMeanwhile = true
    else this.tellOver()
  }

  private tellOver() {
    this.hasEndedMeanwhile = false
    this.lesson.onOver()
  }

  private giveUp() {
    this.clear()
    this.general.showToast(t('GENERIC_ERROR'), true, 'bottom')
    this.lesson.onFailed?.()
  }

  /** The next play begins anew. */
  clear() {
    clearInterval(this.following)
    if (this.lockScreen.isCardOf(this.toggle)) this.lockScreen.destroyNotificationCard()
    this.player?.release()
    this.player = undefined
    this.status = undefined
    this.hasEndedMeanwhile = false
    this.position = this.duration = 0
  }
}

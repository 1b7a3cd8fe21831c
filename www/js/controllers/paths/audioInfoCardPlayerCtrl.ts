import { markRaw } from 'vue'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { AudioCardService } from '../../clientservices/paths/audioCardService.ts'
import type { InfoCard } from '../../clientservices/paths/path.ts'
import { MediaService } from '../../clientservices/relax/mediaService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { t, textOr } from '../../texts.ts'
import type { InfoCardStepper } from './infoCardStepper.ts'

const TICK = 100

/** Plays the sound of an activity on one of its cards, and leads on when it has ended. */
export class AudioInfoCardPlayerCtrl extends Controller {
  private readonly general = service(GeneralService)
  private readonly lockScreen = service(AudioCardService)
  private readonly media = service(MediaService)
  private readonly overlays = service(OverlayService)
  private readonly cards: InfoCardStepper
  private player?: AudioPlayer
  private following?: ReturnType<typeof setInterval>
  /** Nothing before the first play, and after the sound was put away. */
  mediaStatus?: PlayerStatus
  /** Such as "0:42 / 1:30". */
  time = ''
  /** From 0 to 1. */
  progress = 0

  constructor(cards: InfoCardStepper, { id }: InfoCard) {
    super()
    this.cards = cards
    cards.askBeforeBack(id, () => this.mayEnd(t('PATH_LESSON_STOP_PROMPT')))
    this.onEnd(() => this.clear())
    // It cannot be paused from another card, and its end would lead on from there.
    this.watch(
      () => cards.card?.id === id,
      (isShown) => isShown || this.rest(),
    )
  }

  get activity() {
    return this.cards.activity!
  }

  get isLoading() {
    return this.mediaStatus === 'starting'
  }

  get isPlaying() {
    return this.mediaStatus === 'running'
  }

  /** Also for the lock screen. */
  toggle() {
    if (this.isPlaying) this.player?.pause()
    else this.playAudio()
  }

  async viewTranscript() {
    if (!(await this.mayEnd(t('PATH_LESSON_READ_TEXT_PROMPT')))) return
    this.clear()
    await this.cards.viewTranscript()
  }

  private playAudio() {
    if (this.isLoading || !requireNetwork('PATH_OFFLINE_WARNING')) return
    this.player ??= this.open()
    if (!this.player) return
    if (this.mediaStatus === 'stopped') this.player.seekTo(0)
    this.player.play({ playAudioWhenScreenIsLocked: true })
    this.lockScreen.setupNotificationCard(
      textOr(this.activity.name, this.activity.name),
      () => this.toggle(),
      () => this.isPlaying,
    )
  }

  private open() {
    const player = this.media.loadMedia(this.activity.url ?? '', (status) => this.follow(status))
    return player && markRaw(player)
  }

  private follow(status: PlayerStatus) {
    this.mediaStatus = status
    this.lockScreen.updateCardControl(this.isPlaying)
    clearInterval(this.following)
    if (this.isPlaying) this.following = setInterval(() => this.showTime(), TICK)
    if (status === 'none') this.giveUp()
    if (status === 'stopped' && this.media.getMediaProgress(this.player) === 1) this.finish()
  }

  private showTime() {
    const [position, length] = [this.player!.getCurrentPosition(), this.player!.getDuration()]
    if (!(position > 0 && length > 0)) return
    const [elapsed, total] = [position, length].map((seconds) => this.general.getTimeDisplay(seconds, true))
    this.time = `${elapsed} / ${total}`
    this.progress = Math.round((position / length) * 1000) / 1000
  }

  private finish() {
    this.clear()
    void this.cards.goToNextStep()
  }

  private giveUp() {
    this.clear()
    this.general.showToast(t('GENERIC_ERROR'), true, 'bottom')
  }

  private rest() {
    this.player?.pause()
    this.lockScreen.destroyNotificationCard()
  }

  private clear() {
    clearInterval(this.following)
    if (this.player) this.lockScreen.destroyNotificationCard()
    this.player?.release()
    this.player = undefined
    this.mediaStatus = undefined
    this.time = ''
    this.progress = 0
  }

  /** Asks only while the sound is under way. */
  private async mayEnd(template: string) {
    if (!this.mediaStatus || this.mediaStatus === 'stopped') return true
    try {
      await this.overlays.modalPopup.confirm({ template })
      return true
    } catch {
      return false
    }
  }
}

import { markRaw } from 'vue'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { t } from '../../texts.ts'

const FOLLOWS_EVERY = 50

/** However many stand on a screen, one plays at a time. */
const playingAudioLineItems = new Set<AudioLineItemCtrl>()

/** Plays one recording in a list. Nothing is loaded before the first tap. */
export class AudioLineItemCtrl extends Controller {
  private readonly analytics = service(AnalyticsService)
  private readonly general = service(GeneralService)
  private readonly media = service(MediaService)
  private readonly getSource: () => string | undefined
  private readonly duration: number
  private player: AudioPlayer | undefined = undefined
  private stopFollowing = () => {}
  state: 'stopped' | 'loading' | 'playing' | 'paused' = 'stopped'
  /** How much has been played, from 0 to 1. */
  progress = 0

  /** An address, or the path of a file on this phone, as it is at the first tap; and the seconds it takes. */
  constructor(getSource: () => string | undefined, duration: number) {
    super()
    this.getSource = getSource
    this.duration = duration
    this.onEnd(() => this.close())
  }

  get canSeek() {
    return this.player !== undefined
  }

  async playPause() {
    if (this.state === 'loading') return
    if (this.state === 'playing') return this.pause()
    this.player ??= await this.open()
    if (this.hasEnded) this.close()
    else if (this.player) this.play()
  }

  /** To a share of the whole, from 0 to 1. */
  seek(progress: number) {
    this.progress = progress
    this.player?.seekTo(progress * this.length * 1000)
  }

  /** In seconds. A file that was recorded in pieces may know only its first one. */
  private get length() {
    return Math.max(this.player?.getDuration() ?? 0, this.duration)
  }

  private async open() {
    const source = this.getSource()
    if (source?.includes('.amr') && service(Environment).isIos())
      return void service(OverlayService).showWarning(t('UNSUPPORTED_AUDIO_FORMAT_ERROR'))
    this.state = 'loading'
    const follow = (status: PlayerStatus) => this.follow(status)
    const player = source?.startsWith('http')
      ? this.media.loadMedia(source, follow)
      : await this.media.loadRecording(source ?? '', follow)
    this.state = 'stopped'
    if (!player) this.general.showToast(t('AUDIO_FILE_UPLOAD_FAIL'))
    return player && markRaw(player)
  }

  private play() {
    playingAudioLineItems.forEach((other) => other.pause())
    playingAudioLineItems.add(this)
    this.state = 'loading'
    this.player!.play()
    this.stopFollowing = this.every(FOLLOWS_EVERY, () => {
      this.progress = Math.min(1, this.player!.getCurrentPosition() / this.length)
    })
    // The names of this event and of the next are the wrong way round, and the reports are used to it.
    this.track('pauseAudioLineItem')
  }

  private pause() {
    this.rest('paused')
    this.player?.pause()
    this.track('playAudioLineItem')
  }

  private rest(state: 'paused' | 'stopped') {
    this.state = state
    this.stopFollowing()
    playingAudioLineItems.delete(this)
  }

  private follow(status: PlayerStatus) {
    if (status === 'running') this.state = 'playing'
    // For a call, or because the headset is gone.
    if (status === 'paused' && this.state === 'playing') this.rest('paused')
    if (status === 'stopped') {
      this.rest('stopped')
      this.seek(0)
      this.track('finishedAudioLineItem')
    }
    if (status === 'none') {
      this.close()
      const isOnline = service(Environment).isOnline()
      this.general.showToast(t(isOnline ? 'AUDIO_FILE_UPLOAD_FAIL' : 'GENERIC_OFFLINE_ERROR'))
    }
  }

  private close() {
    this.rest('stopped')
    this.player?.release()
    this.player = undefined
  }

  private track(action: string) {
    this.analytics.eventTrack(action, { category: 'thoughts' })
  }
}

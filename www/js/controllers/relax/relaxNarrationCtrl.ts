import { markRaw } from 'vue'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { isStale, reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { sendFailure } from '../../clientservices/core/sendFailure.ts'
import { Downloads } from '../../clientservices/media/downloads.ts'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { t, type TextKey } from '../../texts.ts'
import { ExercisePlayerCtrl, type PlayerTiming } from './exercisePlayerCtrl.ts'

const NARRATION: PlayerTiming = { startsAfter: 5000, fadesAfter: 1000, closesAfter: 4000 }
const SOUNDSCAPE: PlayerTiming = { startsAfter: 5000, fadesAfter: 7000, closesAfter: 17_000 }
const NARRATION_VOLUME = 0.6
/** The catalogue tells whole seconds, players what they measure. */
const TOLERANCE = 5
const SKIPS_TO = 10
const RETRY_AFTER = 5000
/** The exercise in which nobody speaks. */
const QUIET_TIME = 10

interface Params {
  src?: string
  meditationLength?: string
  playBell?: string
}

/** Plays a narration, or for a while only the sound that the member has chosen. */
export class RelaxNarrationCtrl extends ExercisePlayerCtrl {
  private readonly general = service(GeneralService)
  private readonly downloads = service(Downloads)
  private readonly media = service(MediaService)
  private readonly params: Params = this.state.params
  private readonly isSoundscape = !this.params.src || this.params.src === 'none'
  /** After a restart on this very screen it comes a moment later. */
  private readonly exercise = this.derived(() =>
    this.isSoundscape
      ? this.relax.getActivityById(QUIET_TIME)
      : this.relax.getExerciseObjectByAudio(this.params.src),
  )
  private readonly isDownloaded = !this.isSoundscape && this.downloads.isDownloaded(this.params.src!)
  private readonly bell?: AudioPlayer
  private narration?: AudioPlayer
  private hasWarned = false
  private isAwaitingNetwork = false
  /** Where a stream has broken off, in seconds. */
  private brokenAt = -1

  protected readonly timing = this.isSoundscape ? SOUNDSCAPE : NARRATION
  /** What is left, such as "04:12". */
  elapsedTime = ''
  /** From 0 to 1. */
  progress = 0

  constructor(state: ScreenState) {
    super(state)
    if (!this.isSoundscape) {
      void this.loadNarration(this.params.src!)
      this.on('event:online', () => {
        if (this.isAwaitingNetwork) void this.loadNarration(this.params.src!)
      })
    } else if (this.params.playBell === 'true') {
      const bell = this.media.loadMedia('img/buddhist-bell.mp3')
      this.bell = bell && markRaw(bell)
      this.onEnd(() => bell?.release())
    }
  }

  get title() {
    return this.exercise?.title ?? ''
  }

  get canSkip() {
    return this.environment.isDevelopment()
  }

  /** For developers: to the last seconds. */
  skip() {
    const duration = this.narration?.getDuration() ?? 0
    if (duration > 0) this.narration!.seekTo((duration - SKIPS_TO) * 1000)
    else this.endRun()
  }

  override pause() {
    super.pause()
    this.analytics.eventTrack(this.paused ? 'pauseNarration' : 'playNarration', { category: 'relax' })
  }

  protected playOn() {
    this.narration?.play({ playAudioWhenScreenIsLocked: true })
  }

  protected hold() {
    this.narration?.pause()
    // Nothing would tell meanwhile that it has come.
    if (!this.isSoundscape && this.narrationTime().length <= 0) this.elapsedTime = ''
  }

  protected follow() {
    if (this.finished) return
    const { length, left } = this.isSoundscape ? this.soundscapeTime() : this.narrationTime()
    if (!(length > 0)) {
      this.elapsedTime = this.started ? `${t('LOADING')}...` : ''
      return
    }
    this.elapsedTime =
      this.isSoundscape && !this.started ? '' : this.general.getTimeDisplay(Math.max(0, left))
    // Whole steps of a thousand: the screen is only drawn again when something can be seen.
    this.progress = Math.round((1 - Math.max(0, left) / length) * 1000) / 1000
    if (!this.started) return
    if (this.isDownloaded && length < (this.exercise?.audioLength ?? 0) - TOLERANCE) this.warnOnce()
    // A stream that was paused may never tell its end.
    if (left <= 0 || (!this.isSoundscape && left < 1)) this.endRun()
  }

  protected override endRun() {
    if (this.phase === 'playing') this.bell?.play()
    super.endRun()
  }

  protected override followBackground(status: PlayerStatus) {
    if (status === 'paused' && (this.isSoundscape || this.phase === 'lasting')) this.pausedByPhone()
  }

  protected completed() {
    const heard = this.running.milliseconds / 1000
    return {
      activity: this.exercise?.activity ?? (this.isSoundscape ? 'COMPLETED_UNGUIDED_MEDITATION' : undefined),
      seconds: this.isSoundscape ? heard : (this.exercise?.audioLength ?? heard),
    }
  }

  private soundscapeTime() {
    const length = Number(this.params.meditationLength) * 60
    return { length, left: length - this.running.milliseconds / 1000 }
  }

  private narrationTime() {
    const length = this.narration?.getDuration() ?? -1
    return { length, left: length - (this.narration?.getCurrentPosition() ?? 0) }
  }

  /** One that is streamed may arrive after the start, and begins then. */
  private async loadNarration(filename: string) {
    this.isAwaitingNetwork = false
    try {
      const narration = await this.media.loadMeditationMedia(filename, (status) =>
        this.followNarration(status),
      )
      if (!narration) return
      this.narration = markRaw(narration)
      this.onEnd(() => narration.release())
      narration.setVolume(NARRATION_VOLUME)
      if (this.brokenAt > 0) narration.seekTo(this.brokenAt * 1000)
      if (this.phase === 'playing' && !this.paused) this.playOn()
      if (this.isDownloaded) await this.checkSize(filename)
    } catch (error) {
      reportUnlessHttp(error, 'A narration cannot be played')
      if (isStale(error) || this.hasEnded) return
      this.isAwaitingNetwork = !this.environment.isOnline()
      if (this.isAwaitingNetwork) return
      // In a tunnel, phones go on telling of a network.
      if (this.brokenAt > 0 && sendFailure(error) === 'unanswered')
        this.later(RETRY_AFTER, () => void this.loadNarration(filename))
      else this.warnOnce('GENERIC_ERROR')
    }
  }

  private followNarration(status: PlayerStatus) {
    if (status === 'stopped') this.endRun()
    if (status === 'paused' && this.phase === 'playing') this.pausedByPhone()
    if (status === 'none' && !this.finished) this.goOnWithStream()
  }

  /** Without a network for too long, it has broken off. Its address may be too old by now. */
  private goOnWithStream() {
    const position = this.narration!.getCurrentPosition()
    this.isAwaitingNetwork = !this.environment.isOnline()
    // Nothing was heard since the last time: it cannot be played at all.
    if (!this.isAwaitingNetwork && position <= this.brokenAt) return this.warnOnce('GENERIC_ERROR')
    this.brokenAt = position
    this.narration!.release()
    this.narration = undefined
    if (!this.isAwaitingNetwork) void this.loadNarration(this.params.src!)
  }

  private async checkSize(filename: string) {
    const expected = this.exercise?.size
    if (!expected || (await this.downloads.getMeditationFileSize(filename)) === expected || this.hasEnded)
      return
    if (!this.paused) this.pause()
    this.warnOnce()
  }

  private warnOnce(text: TextKey = 'RELAX_ACTIVITIY_INCOMPLETE_DOWNLOAD') {
    if (this.hasWarned) return
    this.hasWarned = true
    void service(OverlayService)
      .showAlert(t(text))
      .then(() => {
        if (!this.hasEnded) service(NavigationService).goBack()
      })
  }
}

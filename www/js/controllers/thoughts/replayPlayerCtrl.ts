import { markRaw } from 'vue'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import type { ThoughtRecord } from '../../clientservices/thoughts/thought.ts'
import type { ThoughtId } from '../../clientservices/thoughts/thoughtIds.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { soundDecoder } from '../../platform/soundDecoder.ts'
import { t } from '../../texts.ts'

const TICK = 40
/** So near to the end, it begins anew. */
const END = 0.1

/** Plays what the member has just spoken, and makes a thought of it. */
export abstract class ReplayPlayerCtrl extends ScreenCtrl {
  private readonly analytics = service(AnalyticsService)
  protected readonly audio = service(AudioService)
  protected readonly general = service(GeneralService)
  private readonly media = service(MediaService)
  protected readonly navigation = service(NavigationService)
  protected readonly overlays = service(OverlayService)
  protected readonly thoughts = service(ThoughtsService)

  replay = this.thoughts.getRethinkState()
  loading = true
  playing = false
  /** In seconds. */
  currentTime = 0
  duration = 0
  /** What its waves are drawn from; none where the phone cannot read it. */
  samples?: Float32Array
  protected thoughtId?: ThoughtId
  private player?: AudioPlayer

  constructor(state: ScreenState) {
    super(state)
    // Nobody else is to hear it from a pocket.
    this.on('event:appPaused', () => this.playing && this.pause())
    this.every(TICK, () => this.follow())
    void this.load()
  }

  getAudioTime() {
    return this.loading ? `${t('LOADING')}...` : this.general.getTimeDisplay(this.currentTime)
  }

  playPause() {
    if (this.loading) return
    if (this.playing) return this.pause()
    if (this.currentTime > this.duration - END) this.seekTo(0)
    this.player?.play()
    this.track('startPlayback')
  }

  seekTo(time: number) {
    this.currentTime = time
    this.player?.seekTo(time * 1000)
  }

  protected pause() {
    this.player?.pause()
    this.track('pausePlayback')
  }

  /** At once, so that no mark gets lost when the phone ends the app. */
  protected keepState() {
    this.replay.position = this.currentTime
    this.thoughts.setRethinkState(this.replay)
  }

  protected track(action: string, label?: string) {
    this.analytics.eventTrack(action, { category: 'thoughts', label })
  }

  private async load() {
    let found
    try {
      found = await this.findRecording()
    } catch (error) {
      // It may come back, so no thought is given up.
      tellFailure(error, t('SCREEN_UNAVAILABLE'))
      return this.leave([])
    }
    if (!found)
      return this.leave(
        this.audio.unfinishedThoughts.filter(({ recordings }) => recordings.thought?.localUrl),
      )
    const { recording, content } = found
    const sound = await soundDecoder.decode(content)
    const player = await this.media.loadRecording(recording.path, (status) => this.followPlayer(status))
    if (player) this.onEnd(() => player.release())
    if (this.hasEnded) return
    this.player = player && markRaw(player)
    this.samples = sound && markRaw(sound.samples)
    // The recorder has counted whole seconds; the player knows better once it plays.
    this.duration = sound?.duration ?? Number(this.state.params.duration ?? 0)
    this.seekTo(this.replay.position)
    this.beginThought(recording.name, recording.path)
    this.loading = false
    if (!sound) void this.overlays.showAlert(t('THOUGHTS_PHONE_RENDERING_PROMPT'))
  }

  /** What was just spoken, or what an earlier visit to this screen has made a thought of. */
  private async findRecording() {
    const spoken = this.audio.unfinishedThoughts.map(({ recordings }) => recordings.thought).reverse()
    const kept = spoken.map((recording) => ({ name: recording?.title, path: recording?.localUrl }))
    const { fileName: name, path } = this.audio.getActiveSource('thoughts') ?? {}
    for (const recording of [{ name, path }, ...kept]) {
      if (!recording.path) continue
      const content = await this.media.getCacheRecordingBinary(recording.path)
      if (content) return { recording: recording as { name: string; path: string }, content }
    }
    return undefined
  }

  private beginThought(name: string, path: string) {
    const isIt = ({ recordings }: ThoughtRecord) => recordings.thought?.localUrl === path
    const begun = this.audio.unfinishedThoughts.find(isIt)
    this.thoughtId = (begun ?? this.audio.createThought('THOUGHTS_ACTIVITY_REFRAME', 'AUDIO_DISTORTIONS')).id
    this.audio.setActiveThoughtId(this.thoughtId)
    if (!begun) this.audio.addRecording(path, name, 'thought', this.duration, this.thoughtId)
  }

  /** What was spoken is gone, or an old link leads to it. The next thought can be spoken all the same. */
  private async leave(begun: ThoughtRecord[]) {
    if (this.hasEnded) return
    for (const { id } of begun) this.audio.giveUpThought(id)
    await this.navigation.navigate('app.thoughts-list', {}, { replace: true })
    if (begun.length > 0) this.general.showToast(t('RECORDING_GONE'))
  }

  private followPlayer(status: PlayerStatus) {
    this.playing = status === 'starting' || status === 'running'
    if (status === 'running' && !this.samples) this.duration = this.player!.getDuration()
    if (status === 'stopped') this.currentTime = this.duration
    // What cannot be played must not hold the member up either.
    if (status !== 'stopped' && status !== 'none') return
    this.replay.finishedPlaying = true
    this.keepState()
  }

  private follow() {
    if (this.playing) this.currentTime = Math.min(this.player!.getCurrentPosition(), this.duration)
  }
}

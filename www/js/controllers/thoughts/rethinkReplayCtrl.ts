import { markRaw } from 'vue'
import RethinkEmotions from '../../../views/thoughts/rethink.emotions.vue'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { MediaService } from '../../clientservices/relax/mediaService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { chooseTrap, type TrapKey } from '../../clientservices/thoughts/thinkingTraps.ts'
import type { VoiceMark } from '../../clientservices/thoughts/thought.ts'
import type { ThoughtId } from '../../clientservices/thoughts/thoughtIds.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { closestMark, markTime } from '../../clientservices/thoughts/voiceMarks.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'
import { soundDecoder } from '../../platform/soundDecoder.ts'
import { t } from '../../texts.ts'

const TICK = 40
/** So near to the end, it begins anew. */
const END = 0.1
const EMOTIONS_MODAL = 'RethinkEmotionsModal'
const CLOSES_WITHIN = 300

/** The member hears the spoken thought again, and marks where a thinking trap shows. */
export class RethinkReplayCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)
  private readonly analytics = service(AnalyticsService)
  private readonly audio = service(AudioService)
  private readonly general = service(GeneralService)
  private readonly media = service(MediaService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  private readonly thoughts = service(ThoughtsService)

  replay = this.thoughts.getRethinkState()
  readonly markTimes = this.derived(() => this.replay.marks.map(({ tagTime }) => tagTime))
  loading = true
  playing = false
  /** In seconds. */
  currentTime = 0
  duration = 0
  /** What its waves are drawn from; none where the phone cannot read it. */
  samples?: Float32Array
  /** Of the waves, in pixels. They say it as soon as they are drawn. */
  width = 360
  /** The traps that are chosen in the open modal. */
  negativeThoughts: TrapKey[] = []
  private updatingMark: VoiceMark | undefined = undefined
  private thoughtId?: ThoughtId
  private player?: AudioPlayer
  private isModalOpen = false
  private readonly stopAsking = service(BackOverrideService).addBackButtonOverride({
    message: t('THOUGHTS_GO_BACK_PROMPT'),
  })

  constructor(state: ScreenState) {
    super(state)
    this.onEnd(this.stopAsking)
    // Nobody else is to hear it from a pocket.
    this.on('event:appPaused', () => this.playing && this.pause())
    this.every(TICK, () => this.follow())
    void this.load()
  }

  override beforeLeave() {
    this.stopAsking()
  }

  /** Finished markup. */
  getTitleHTML() {
    return t('THOUGHTS_REPLAY_INSTRUCTIONS')
  }

  getAudioTime() {
    return this.loading ? `${t('LOADING')}...` : this.general.getTimeDisplay(this.currentTime)
  }

  getMarkCount(positive = false) {
    return this.replay.marks.filter((mark) => mark.positive === positive).length
  }

  /** As they are heard. */
  get marksInOrder() {
    return [...this.replay.marks].sort((one, other) => one.tagTime - other.tagTime)
  }

  getTimeOf({ tagTime }: VoiceMark) {
    return this.general.getTimeDisplay(tagTime, true)
  }

  getTrapsOf({ tags }: VoiceMark) {
    return this.thoughts.getRecordingTagDisplay(tags, 'negative')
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

  /** A tap on the waves goes there. On a mark, it opens that too. */
  setPosition(time: number) {
    if (this.loading) return
    this.seekTo(time)
    const mark = this.markHere()
    if (mark) this.openModalWithMark(mark)
  }

  markAudio() {
    if (this.loading) return
    const mark = this.markHere()
    if (mark) this.openModalWithMark(mark)
    else this.openEmotionModal()
  }

  openEmotionModal() {
    this.openModal(undefined, ['notsure'])
  }

  openModalWithMark(mark: VoiceMark) {
    this.openModal(mark, mark.tags as TrapKey[])
  }

  isSelected(key: TrapKey) {
    return this.negativeThoughts.includes(key)
  }

  setNegativeThought(key: TrapKey) {
    this.negativeThoughts = chooseTrap(this.negativeThoughts, key)
  }

  assignThoughts() {
    const tags = [...this.negativeThoughts]
    if (this.updatingMark) this.updatingMark.tags = tags
    else {
      this.replay.marks.push({ tagTime: markTime(this.currentTime, this.pixel), tags, positive: false })
      this.track('tagRecording', tags.join())
    }
    this.keepState()
    this.closeEmotionModal()
  }

  closeEmotionModal() {
    this.updatingMark = undefined
    // The second of two quick taps must not reach the buttons below.
    this.later(CLOSES_WITHIN, () => (this.isModalOpen = false))
    this.overlays.closeModal(EMOTIONS_MODAL)
  }

  async resetReplay() {
    this.track('resetReplayPopup')
    if (!(await this.overlays.showConfirm(t('THOUGHTS_RESET_PROMPT'), 'RESET')))
      return this.track('resetReplayCancel')
    this.thoughts.clearRethinkState()
    this.replay = this.thoughts.getRethinkState()
    this.track('resetReplayConfirm')
  }

  showHelp() {
    if (this.playing) this.pause()
    this.keepState()
    void this.navigation.navigate('app.rethink-replay-help')
  }

  nextStep() {
    const thought = this.thoughtId && this.audio.getThought(this.thoughtId)
    if (!thought) return
    this.keepState()
    // A second tap must not add them twice.
    thought.recordings.thought!.tags = []
    this.audio.addDeprecatedTags(thought, this.replay.marks)
    const thoughtId = thought.id
    if (this.account.getUserPreference('completed_rethink_intro_analyze'))
      void this.navigation.navigate('app.rethink-analyze', { thoughtId })
    else void this.navigation.navigate('app.rethink-analyze-help', { thoughtId, intro: true })
  }

  /** The seconds that one pixel of the waves stands for. */
  private get pixel() {
    return this.duration / this.width
  }

  private markHere() {
    return closestMark(this.replay.marks, this.currentTime, this.pixel)
  }

  private async load() {
    const recording = this.findRecording()
    const content = recording && (await this.media.getCacheRecordingBinary(recording.path).catch(() => {}))
    if (!content) return this.leave()
    const sound = await soundDecoder.decode(content)
    const player = await this.media.loadRecording(recording.path, (status) => this.followPlayer(status))
    if (player) this.onEnd(() => player.release())
    if (this.hasEnded) return
    this.player = player && markRaw(player)
    this.samples = sound && markRaw(sound.samples)
    // The recorder has counted whole seconds; the player knows better once it plays.
    this.duration = sound?.duration ?? Number(this.state.params.duration ?? 0)
    this.seekTo(this.replay.position)
    this.createThought(recording.name, recording.path)
    this.loading = false
    if (!sound) void this.overlays.showAlert(t('THOUGHTS_PHONE_RENDERING_PROMPT'))
  }

  /** Once this screen has made a thought of it, only that knows its file. */
  private findRecording() {
    const name = this.audio.getActiveSource('thoughts')
    if (name) return { name, path: this.audio.getSpokenFile(name)!.path }
    const unfinished = this.audio.getThoughts().filter((thought) => this.audio.isUnfinished(thought))
    const spoken = unfinished.map(({ recordings }) => recordings.thought).find((found) => found?.localUrl)
    return spoken && { name: spoken.title!, path: spoken.localUrl! }
  }

  /** In place of the one that an earlier look at this screen has made. */
  private createThought(name: string, path: string) {
    this.audio.clearActiveThoughtId()
    this.thoughtId = this.audio.createThought('THOUGHTS_ACTIVITY_REFRAME').id
    this.audio.setActiveThoughtId(this.thoughtId)
    this.audio.addRecording(path, name, 'thought', this.duration, this.thoughtId)
  }

  /** An old link leads to a recording that is gone. */
  private leave() {
    if (!this.hasEnded) void this.navigation.navigate('app.thoughts-list', {}, { replace: true })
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

  private pause() {
    this.player?.pause()
    this.track('pausePlayback')
  }

  /** At once, so that no mark gets lost when the phone ends the app. */
  private keepState() {
    this.replay.position = this.currentTime
    this.thoughts.setRethinkState(this.replay)
  }

  private openModal(mark: VoiceMark | undefined, traps: readonly TrapKey[]) {
    if (this.isModalOpen) return
    this.isModalOpen = true
    if (this.playing) this.pause()
    this.updatingMark = mark
    this.negativeThoughts = [...traps]
    const options = { modalId: EMOTIONS_MODAL, template: RethinkEmotions, vm: this }
    const close = () => this.closeEmotionModal()
    this.overlays.modal.open({ ...options, onBack: close }).catch(close)
  }

  private track(action: string, label?: string) {
    this.analytics.eventTrack(action, { category: 'thoughts', label })
  }
}

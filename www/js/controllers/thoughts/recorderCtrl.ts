import type { StateName } from '../../app.routes.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { ThoughtsService } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { keepAwake } from '../../platform/keepAwake.ts'
import { t } from '../../texts.ts'

const TICK = 1000
const LONGEST = 300

/** Records what the member says into one file, in several takes if need be, and counts its seconds. */
export abstract class RecorderCtrl extends ScreenCtrl {
  protected readonly audio = service(AudioService)
  protected readonly thoughts = service(ThoughtsService)
  protected readonly environment = service(Environment)
  protected readonly general = service(GeneralService)
  protected readonly overlays = service(OverlayService)
  private readonly analytics = service(AnalyticsService)

  /** As the screen was opened: a link that comes later changes the address, not what is being spoken. */
  protected readonly params = this.state.params
  /** Begins the name of the file. */
  protected readonly audioPrefix = String(this.state.data.audioPrefix)
  protected readonly helpState = this.state.data.helpState as StateName
  /** In seconds. */
  readonly maxTime = Number(this.params.maxTime) || LONGEST
  protected file = this.openFile()
  mediaRec = this.initializeSource()
  /** The microphone is on. */
  recording = false
  /** Something was spoken, and more can follow. */
  finishedRecording = this.elapsedTime > 0
  /** The microphone is being opened, or the file closed. */
  private isBusy = false
  private isAppPaused = false
  private stopCounting = () => {}

  constructor(state: ScreenState) {
    super(state)
    this.onEnd(keepAwake.hold())
    this.whileShown(() =>
      service(BackOverrideService).addBackButtonOverride({
        message: t('THOUGHTS_GO_BACK_PROMPT'),
        asked: () => this.recording && this.stopRecording(),
        confirmed: () => this.dropRecording(),
      }),
    )
    // Nobody expects to be heard there, and phones record silence.
    this.on('event:appPaused', () => {
      this.isAppPaused = true
      if (this.recording) this.stopRecording()
    })
    this.on('event:appResumed', () => (this.isAppPaused = false))
  }

  override entered() {
    // Nothing can be added to what an earlier run has recorded.
    if (this.elapsedTime > 0 && !this.canRecord() && this.elapsedTime < this.maxTime)
      this.general.showToast(t('RECORDING_OF_EARLIER'))
  }

  /** Each kind of recording waits for itself. */
  protected get kind() {
    return this.audioPrefix
  }

  /** The name of the file. */
  get src() {
    return this.file.fileName
  }

  get elapsedTime() {
    return this.mediaRec.elapsedTime
  }

  getElapsedTime() {
    return this.general.getTimeDisplay(this.elapsedTime)
  }

  canRecord() {
    return this.elapsedTime < this.maxTime && !this.mediaRec.recorder.isClosed()
  }

  /** How loud the member speaks right now, from 0 to 1. */
  getLevel() {
    return this.mediaRec.recorder.getLevel()
  }

  /** Begins, or goes on after a pause. */
  async recordAudio() {
    if (!this.canRecord() || this.recording || this.isBusy) return
    this.isBusy = true
    const { recorder } = this.mediaRec
    const isRecording = await recorder.record()
    this.isBusy = false
    // The member has left while the microphone was being opened.
    if (this.hasEnded || this.isAppPaused) return recorder.pause()
    if (!isRecording) return this.elapsedTime > 0 ? this.tellUnheard() : this.thoughts.checkMicAccess()
    this.track(this.finishedRecording ? 'resumeRecordThought' : 'recordThought', this.audioPrefix)
    this.finishedRecording = false
    this.recording = true
    this.waitForTick()
  }

  /** Pauses: more can follow. */
  stopRecording() {
    this.stopCounting()
    void this.thoughts.keepSpoken(this.mediaRec.recorder.pause())
    this.recording = false
    // Less than a second was a slip of the finger, and some phones cannot play it.
    this.finishedRecording = this.elapsedTime > 0
    if (!this.finishedRecording && !this.canRecord()) this.startOver()
  }

  async resetRecording() {
    this.track('resetRecordingPopup')
    if (!(await this.overlays.showConfirm(t('THOUGHTS_RESET_PROMPT'), 'RESET')))
      return this.track('resetRecordingCancel')
    this.startOver()
    this.track('resetThought', this.audioPrefix)
    this.track('resetRecordingConfirm')
  }

  clearCache() {
    this.thoughts.clearMediaCache()
  }

  /**
   * Nothing can be added after this. Answers whether what was spoken is safe in its file; if it is not, the
   * member is told, and can try again.
   */
  protected async closeRecording() {
    if (this.isBusy) return false
    this.isBusy = true
    const isStored = await this.mediaRec.recorder.stop()
    // The member has been signed out meanwhile.
    if (!this.audio.getActiveSource(this.kind)) return false
    if (isStored) {
      this.clearCache()
      this.audio.keepSpokenFile(this.file.path)
    } else {
      this.isBusy = false
      void this.overlays.showAlert(t('RECORDING_NOT_STORED'))
    }
    return isStored
  }

  private startOver() {
    this.dropRecording()
    this.file = this.newFile()
    this.mediaRec = this.initializeSource()
    this.finishedRecording = false
  }

  private dropRecording() {
    this.clearCache()
    this.audio.forgetSpokenFile(this.file.path)
  }

  /** That of an earlier visit while more can be done with it. */
  private openFile() {
    const file = this.audio.getActiveSource(this.kind)
    return file && this.thoughts.isOpen(file) ? file : this.newFile()
  }

  private newFile() {
    this.thoughts.incrementRecordingId()
    const ending = this.environment.isAndroid() ? '.amr' : '.m4a'
    return this.audio.setActiveSource(this.kind, this.audioPrefix + this.thoughts.getRecordingId() + ending)
  }

  private initializeSource() {
    return this.thoughts.loadMedia(this.file, [this.state.name, this.helpState])
  }

  private waitForTick() {
    this.stopCounting = this.later(TICK, () => this.updateTime())
  }

  private updateTime() {
    const { recorder } = this.mediaRec
    if (recorder.isClosed()) return this.stopRecording()
    // By a call, or a switch of the system: access is still granted.
    if (recorder.isMuted()) {
      this.stopRecording()
      return void this.tellUnheard()
    }
    this.mediaRec.elapsedTime++
    if (this.canRecord()) this.waitForTick()
    else this.stopRecording()
  }

  private tellUnheard() {
    return this.overlays.showAlert(t('THOUGHTS_MIC_ACCESS_PROMPT'))
  }

  private track(action: string, label?: string) {
    this.analytics.eventTrack(action, { category: 'thoughts', label })
  }
}

import type { StateName } from '../../app.routes.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { PreferenceKey } from '../../clientservices/account/preferenceKeys.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { CollectionsService } from '../../clientservices/collections/collectionsService.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { ThoughtsService, type OpenRecording } from '../../clientservices/thoughts/thoughtsService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { keepAwake } from '../../platform/keepAwake.ts'
import type { Params } from '../../router/addresses.ts'
import { t } from '../../texts.ts'

const TICK = 1000
const LONGEST = 300

/**
 * Records what the member says into one file, in several takes if need be. The screens that it serves tell it
 * apart by the data of their rows: what the file is called, and where the ways on and to the help lead.
 */
export class RethinkRecordCtrl extends ScreenCtrl {
  protected readonly audio = service(AudioService)
  protected readonly thoughts = service(ThoughtsService)
  protected readonly navigation = service(NavigationService)
  protected readonly account = service(AccountService)
  private readonly analytics = service(AnalyticsService)
  private readonly environment = service(Environment)
  private readonly overlays = service(OverlayService)

  protected readonly audioPrefix = String(this.state.data.audioPrefix)
  private readonly helpState = this.state.data.helpState as StateName
  /** In seconds. */
  readonly maxTime = Number(this.state.params.maxTime) || LONGEST
  /** The name of the file. */
  src = ''
  mediaRec: OpenRecording = this.initializeSource(this.audio.getActiveSource(this.audioPrefix))
  /** The microphone is on. */
  recording = false
  /** Something was spoken, and more can follow. */
  finishedRecording = this.elapsedTime > 0
  /** The microphone is being opened, or the file closed. */
  private isBusy = false
  private nextTick?: ReturnType<typeof setTimeout>
  private readonly stopAsking = service(BackOverrideService).addBackButtonOverride({
    message: t('THOUGHTS_GO_BACK_PROMPT'),
    asked: () => this.recording && this.stopRecording(),
    confirmed: () => this.clearCache(),
  })

  constructor(state: ScreenState) {
    super(state)
    this.onEnd(keepAwake.hold())
    this.onEnd(this.stopAsking)
    if (state.data.clearRethinkState) this.thoughts.clearRethinkState()
    void this.prepareMember()
  }

  override beforeLeave() {
    this.stopAsking()
  }

  get elapsedTime() {
    return this.mediaRec.elapsedTime
  }

  getElapsedTime() {
    return service(GeneralService).getTimeDisplay(this.elapsedTime)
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
    if (this.hasEnded) return recorder.pause()
    if (!isRecording) return this.thoughts.checkMicAccess()
    this.track(this.finishedRecording ? 'resumeRecordThought' : 'recordThought', this.audioPrefix)
    this.finishedRecording = false
    this.recording = true
    this.waitForTick()
  }

  /** Pauses: more can follow. */
  stopRecording() {
    clearTimeout(this.nextTick)
    this.mediaRec.recorder.pause()
    this.recording = false
    this.finishedRecording = true
  }

  async resetRecording() {
    this.track('resetRecordingPopup')
    if (!(await this.overlays.showConfirm(t('THOUGHTS_RESET_PROMPT'), 'RESET')))
      return this.track('resetRecordingCancel')
    this.mediaRec = this.initializeSource()
    this.finishedRecording = false
    this.track('resetThought', this.audioPrefix)
    this.track('resetRecordingConfirm')
  }

  /** The recording waits there for the way back. */
  showRecordHelp() {
    if (this.recording) this.stopRecording()
    void this.navigation.navigate(this.helpState)
  }

  async nextStep() {
    if (!(await this.closeRecording())) return
    if (this.audioPrefix === 'rethink') this.finishReframe()
    this.goOn({ src: this.src, duration: this.elapsedTime })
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
    if (this.hasEnded) return false
    if (isStored) this.clearCache()
    else {
      this.isBusy = false
      void this.overlays.showAlert(t('RECORDING_NOT_STORED'))
    }
    return isStored
  }

  /** To the next screen, the first time by way of its help. */
  protected goOn(params: Params) {
    const { nextState, nextHelpState, nextHelpStatePreference } = this.state.data
    const seen = nextHelpStatePreference as PreferenceKey | undefined
    if (seen && !this.account.getUserPreference(seen))
      void this.navigation.navigate(nextHelpState as StateName, { ...params, intro: true })
    else void this.navigation.navigate(nextState as StateName, params)
  }

  /** Adds what was spoken to a thought. */
  protected addRecording(type: string, thoughtId: string | number) {
    const path = this.audio.recordingPath(this.src)
    this.audio.addRecording(path, this.src, type, this.elapsedTime, thoughtId)
  }

  /** Records what the member has completed, with the exercise of a collection if it was one. */
  protected recordActivity(name: string) {
    const collections = service(CollectionsService)
    if (collections.isExternalCollectionActivitySet()) {
      collections.updateExternalCollectionActivityTitle(name)
      collections.completeExternalCollectionActivity()
    } else service(ActivityService).recordActivity(name)
  }

  private finishReframe() {
    this.thoughts.clearRethinkState()
    this.recordActivity('COMPLETED_RETHINK')
    void this.account.setUserPreference('completed_rethink', 'true')
    // After a restart on this screen, only its address still knows the thought.
    const thoughtId = this.audio.getActiveThoughtId() ?? String(this.state.params.thoughtId)
    if (!this.audio.getThought(thoughtId)) return
    this.addRecording('analysis', thoughtId)
    void this.audio.postThought(thoughtId, 'AUDIO_DISTORTIONS')
  }

  /** Goes on with the recording of that name if it is still open, and else begins a new one. */
  private initializeSource(src?: string) {
    const isOpen = src !== undefined && this.thoughts.mediaCache?.fileName === src
    if (!isOpen) this.thoughts.incrementRecordingId()
    const ending = service(Environment).isAndroid() ? '.amr' : '.m4a'
    this.src = isOpen ? src : this.audioPrefix + this.thoughts.getRecordingId() + ending
    this.audio.setActiveSource(this.audioPrefix, this.src)
    return this.thoughts.loadMedia(this.src, [this.state.name, this.helpState])
  }

  private waitForTick() {
    this.nextTick = this.later(TICK, () => this.updateTime())
  }

  private updateTime() {
    // A call may have taken the microphone away.
    if (this.mediaRec.recorder.isClosed()) return this.stopRecording()
    this.mediaRec.elapsedTime++
    if (this.canRecord()) this.waitForTick()
    else this.stopRecording()
  }

  private async prepareMember() {
    await this.thoughts.checkMicAccess()
    if (this.hasEnded || this.audioPrefix !== 'thoughts' || this.environment.isOnline()) return
    // The words of the title and the button are the same in every language.
    const options = { title: 'Warning', okText: 'OK, GOT IT.' }
    void this.overlays.popup.alert({ ...options, template: t('THOUGHTS_OFFLINE_PROMPT') })
  }

  private track(action: string, label?: string) {
    this.analytics.eventTrack(action, { category: 'thoughts', ...(label && { label }) })
  }
}

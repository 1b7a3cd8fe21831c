import type { StateName } from '../../app.routes.ts'
import type { PreferenceKey } from '../../clientservices/account/preferenceKeys.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { DoneService } from '../../clientservices/activities/doneService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import type { ThoughtType } from '../../clientservices/thoughts/thought.ts'
import type { RecordingType } from '../../clientservices/thoughts/thoughtFlows.ts'
import type { ThoughtId } from '../../clientservices/thoughts/thoughtIds.ts'
import { once } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { Params } from '../../router/addresses.ts'
import { t } from '../../texts.ts'
import { RecorderCtrl } from './recorderCtrl.ts'

/**
 * Stands behind every screen that listens. They differ by the data of their rows: how the file is called, and
 * where the ways on and to the help lead.
 */
export class RethinkRecordCtrl extends RecorderCtrl {
  protected readonly preferences = service(PreferencesService)
  protected readonly navigation = service(NavigationService)

  constructor(state: ScreenState) {
    super(state)
    if (state.data.clearRethinkState) this.thoughts.clearRethinkState()
    void this.prepareMember()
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

  /** To the next screen, the first time by way of its help. */
  protected goOn(params: Params) {
    // A link may have led elsewhere meanwhile.
    if (this.hasEnded) return
    const { nextState, nextHelpState, nextHelpStatePreference } = this.state.data
    const seen = nextHelpStatePreference as PreferenceKey | undefined
    if (seen && !this.preferences.getUserPreference(seen))
      void this.navigation.navigate(nextHelpState as StateName, { ...params, intro: true })
    else void this.navigation.navigate(nextState as StateName, params)
  }

  /** The last recording of a thought, which is then complete. */
  protected saveThought(id: ThoughtId, recordingType: RecordingType, thoughtType: ThoughtType) {
    const { path, fileName } = this.file
    this.audio.addRecording(path, fileName, recordingType, this.elapsedTime, id)
    void this.audio.postThought(id, thoughtType)
    const tell = () => this.general.showToast(t('WE_PUT_AWAY_THIS_THOUGHT_IN_YOUR_JOURNAL'), true, 'bottom')
    // A change of screens takes toasts away.
    if (this.hasEnded) tell()
    else once('event:screenChanged', tell)
  }

  protected recordActivity(name: string) {
    service(DoneService).done({ activity: name, title: name })
  }

  private finishReframe() {
    this.thoughts.clearRethinkState()
    this.recordActivity('COMPLETED_RETHINK')
    void this.preferences.setUserPreference('completed_rethink', 'true')
    // After a restart on this screen, only its address still knows the thought.
    const thoughtId = this.audio.getActiveThoughtId() ?? String(this.state.params.thoughtId)
    if (this.audio.getThought(thoughtId)) this.saveThought(thoughtId, 'analysis', 'AUDIO_DISTORTIONS')
  }

  private async prepareMember() {
    await this.thoughts.checkMicAccess()
    if (this.hasEnded || this.audioPrefix !== 'thoughts' || this.environment.isOnline()) return
    void this.overlays.showWarning(t('THOUGHTS_OFFLINE_PROMPT'))
  }
}

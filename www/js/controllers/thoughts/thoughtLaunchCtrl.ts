import OptionsModal from '../../../views/thoughts/thoughts.options.modal.vue'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import type { ThoughtActivityKey } from '../../clientservices/thoughts/thoughtActivities.ts'
import { thoughtFlow, type ThoughtActivityOption } from '../../clientservices/thoughts/thoughtFlows.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { ToolScreenCtrl } from '../shared/toolScreenCtrl.ts'

const OPTIONS_MODAL = 'ThoughtOptionsModal'

/** Begins a new thought record: what each kind is for, and how much of it the member wants. */
export abstract class ThoughtLaunchCtrl extends ToolScreenCtrl {
  private readonly activities = service(ActivityService)
  private readonly preferences = service(PreferencesService)
  protected readonly audio = service(AudioService)
  protected readonly navigation = service(NavigationService)
  protected readonly overlays = service(OverlayService)
  protected readonly skills = service(SkillsService)

  /** The kind that the options modal is about, and what can be chosen there. */
  launched: ThoughtActivityKey = 'journal'
  thoughtOptions: (ThoughtActivityOption & { text: string; checked: boolean })[] = []

  getActivityTitle(key: ThoughtActivityKey) {
    return t(`THOUGHTS_ACTIVITY_${key.toUpperCase() as Uppercase<ThoughtActivityKey>}`)
  }

  isActivitySuggested(key: ThoughtActivityKey) {
    const suggested = this.skills.getSuggestedActivityId()
    if (key === 'basic' && suggested === 'COMPLETED_ABC_PLUS_THOUGHT_RECORD') return true
    return suggested === thoughtFlow(key).name
  }

  showLaunchActivity(key: ThoughtActivityKey) {
    this.launched = key
    const suggested = this.skills.getSuggestedActivityId() === 'COMPLETED_ABC_PLUS_THOUGHT_RECORD' ? 1 : 0
    const chosen = key === 'basic' ? suggested : 0
    this.thoughtOptions = (thoughtFlow(key).options ?? []).map((option, index) => ({
      ...{ ...option, text: t(option.name), checked: index === chosen },
    }))
    const options = { modalId: OPTIONS_MODAL, ignoreStatusBar: true, backdropClickToClose: false }
    void this.overlays.modal.open({ ...options, template: OptionsModal, vm: this })
  }

  getActivityDescription() {
    return t(thoughtFlow(this.launched).description)
  }

  closeThoughtModal() {
    this.overlays.closeModal(OPTIONS_MODAL)
  }

  launchActivity() {
    this.closeThoughtModal()
    const chosen = this.thoughtOptions.find(({ checked }) => checked)?.value
    if (chosen === 'voice') return this.launchRecorder()
    const { activityDisplay, activityId, steps, thoughtType } = thoughtFlow(this.launched)
    const params = {
      activityType: this.launched,
      stepIndex: 0,
      numSteps: chosen === 'cycle' ? steps.length - 1 : steps.length,
      thoughtId: this.audio.beginThought(activityDisplay, thoughtType).id,
    }
    if (this.activities.hasCompletedActivity(activityId))
      void this.navigation.navigate(steps[0]!.route, params)
    else void this.navigation.navigate('app.generictextthoughts-help', { ...params, intro: true })
  }

  private launchRecorder() {
    if (this.launched !== 'reframe')
      void this.navigation.navigate('app.journal-record', { journalType: this.launched })
    else if (this.audio.unfinishedThoughts.some(({ thoughtType }) => thoughtType === 'AUDIO_DISTORTIONS'))
      void this.navigation.navigate('app.rethink-replay')
    else if (this.preferences.getUserPreference('completed_rethink_intro_record'))
      void this.navigation.navigate('app.rethink-record')
    else void this.navigation.navigate('app.rethink-record-help', { intro: true })
  }
}

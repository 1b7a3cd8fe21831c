import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { ActivityCatalogue } from '../../clientservices/activities/activityCatalogue.ts'
import { ActivityService } from '../../clientservices/activities/activityService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { Downloads } from '../../clientservices/media/downloads.ts'
import { VideoService } from '../../clientservices/media/videoService.ts'
import type { Meditation } from '../../clientservices/relax/meditation.ts'
import { groupsOf } from '../../clientservices/relax/meditationGroups.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { sceneFor } from '../../helpers/scenes.ts'
import { introduceTool } from '../shared/introduceTool.ts'
import { toolHelp } from '../shared/toolHelp.ts'
import { ToolScreenCtrl } from '../shared/toolScreenCtrl.ts'
import { showRelaxReminder } from './relaxReminder.ts'

/** Every exercise of the catalogue, by groups. */
export class RelaxCtrl extends ToolScreenCtrl {
  private readonly preferences = service(PreferencesService)
  private readonly activities = service(ActivityService)
  private readonly catalogue = service(ActivityCatalogue)
  private readonly environment = service(Environment)
  private readonly relax = service(RelaxService)
  private readonly shell = service(ShellService)
  private readonly skills = service(SkillsService)
  /** Pictures of the server are only asked for with a network. */
  private readonly isOnline = this.environment.isOnline()

  readonly groups = this.derived(() => groupsOf(this.relax.meditations))
  isLoading = true
  /** The one that the member was sent here for. */
  suggestedName?: string

  constructor(state: ScreenState) {
    super(state)
    void this.preferences.setUserPreference('viewed_relax_tooltip', 'true')
    this.onNowOrLater('event:userContextInitialized', () => introduceTool('relax'))
    this.on('event:online', () => void this.loadExercises())
  }

  override entered() {
    // What is chosen here leads back here.
    this.relax.origin = {}
    void service(Downloads).checkExistingFiles()
    void this.loadExercises()
  }

  get hasNetwork() {
    return this.environment.isOnline()
  }

  async loadExercises() {
    this.isLoading = true
    this.catalogue.setMeditationActivities(await this.relax.getMeditations())
    this.isLoading = false
    const suggested = this.skills.getSuggestedActivityId()
    this.suggestedName = this.relax.getExerciseObjectByActivityId(suggested ?? undefined)?.activity
  }

  getRelaxLevel() {
    return this.skills.getSkillLevel('relax')
  }

  goToSkills() {
    this.shell.goToProgress('skills')
  }

  getImage({ id, image }: Meditation) {
    return (this.isOnline && image) || sceneFor(id)
  }

  getTotalDuration(meditation: Meditation) {
    return this.relax.getExerciseTimeDisplay({ ...meditation, name: meditation.activity?.activity })
  }

  isSuggested({ activity }: Meditation) {
    return !!activity && activity.activity === this.suggestedName
  }

  goToExercise(meditation: Meditation) {
    const { id: meditationId, videoUrl } = meditation
    if (!videoUrl) void service(NavigationService).navigate('app.relax-activityConfig', { meditationId })
    else if (this.environment.isOnline()) this.playVideoMeditation(videoUrl, meditation.activity?.activity)
    else void this.relax.showOfflineAlert()
  }

  showReminder() {
    void showRelaxReminder()
  }

  showHelp() {
    service(OverlayService).actionSheet.show(toolHelp('relax'))
  }

  /** Counts as soon as it begins: members stop when they feel better. */
  private playVideoMeditation(videoUrl: string, activity?: string) {
    void service(VideoService).playOnce(videoUrl, () => {
      if (activity) this.activities.recordActivity(activity)
    })
  }
}

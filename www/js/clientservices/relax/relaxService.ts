import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import type { Params } from '../../router/addresses.ts'
import { ActivityService } from '../activities/activityService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { HttpFailure } from '../core/httpReply.ts'
import { MemberService } from '../core/memberService.ts'
import { RouterService } from '../shell/routerService.ts'
import type { Meditation, MeditationPreference, RelaxExercise } from './meditation.ts'

export class RelaxService extends MemberService {
  private readonly activities = service(ActivityService)
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  private readonly router = service(RouterService)

  meditations: Meditation[] = this.stored('meditations', () => [])
  meditationsPreferences: MeditationPreference[] = this.stored('meditationsPreferences', () => [])

  /** The sounds that can play behind an exercise. */
  readonly bgAudioSources = [
    ...['Ocean', 'SummerNight', 'Campfire', 'ForestMorning', 'Stream', 'RooftopRain'],
    ...['City', 'Thunderstorm', 'Vellacor', 'Pinknoise', 'none'],
  ]

  /** The held catalogue, fetched first when there is none or the refresh is forced. Never rejects. */
  async getMeditations(forceRefresh = false) {
    await this.refresh('meditations', '/meditations', forceRefresh)
    return this.meditations
  }

  async getMeditationsPreferences(forceRefresh = false) {
    await this.refresh('meditationsPreferences', '/meditations/preferences', forceRefresh)
    return this.meditationsPreferences
  }

  /** The exercises as entries of the activity catalogue. */
  getActivities() {
    return this.activities.getActivitiesByType('relax') as RelaxExercise[]
  }

  getActivityById(id: number) {
    return this.getActivities().find((exercise) => exercise.id === id)
  }

  /** By the activity's name, such as COMPLETED_BREATHING. */
  getExerciseObjectByActivityId(activity?: number | string) {
    return this.getActivities().find((exercise) => exercise.activity === activity)
  }

  getExerciseObjectByMeditationId(id: number | string) {
    return this.getActivities().find(({ meditationId }) => meditationId === Number(id))
  }

  /** To the exercise's set-up. Rejects without a value when there is no such exercise. */
  goToRelaxActivity(activityId: number, params: Params = {}) {
    const meditationId = this.getActivityById(activityId)?.meditationId
    if (!params.exercise && !meditationId) return Promise.reject()
    return this.router.go('app.relax-activityConfig', { meditationId, ...params })
  }

  /** The same from a link, which names a meditation or, in older links, the title of an exercise. */
  goToMeditation(params: { exercise?: string; meditationId?: number | string }) {
    const isKnown = params.meditationId && this.getExerciseObjectByMeditationId(params.meditationId)
    if (!isKnown) return Promise.reject()
    return this.router.go('app.relax-activityConfig', params)
  }

  /** What a narration says, as markup. */
  getMeditationScript(exercise?: { title?: string; script?: string }) {
    return exercise?.script && `<h1>${escapeMarkup(exercise.title ?? '')}</h1> ${exercise.script}`
  }

  private async refresh(field: 'meditations' | 'meditationsPreferences', path: string, isForced: boolean) {
    if (!isForced && this[field].length > 0) return
    try {
      const { data } = await this.authHttp.get<never[]>(this.environment.serverURL + path)
      this[field] = data
      this.store(field)
    } catch (error) {
      // Offline the held catalogue serves.
      if (!(error instanceof HttpFailure)) reportCaught(error, 'The exercises cannot be loaded')
    }
  }
}

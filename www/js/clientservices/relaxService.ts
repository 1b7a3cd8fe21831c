import { reportCaught } from '../foundation/errors.ts'
import { service } from '../foundation/reactive.ts'
import { AuthHttp } from './authHttp.ts'
import { Environment } from './environmentService.ts'
import { HttpFailure } from './httpReply.ts'
import { MemberService } from './memberService.ts'

export interface Meditation {
  id: number
  title: string
  /** The catalogue's id of the activity that it counts as. */
  activity?: number | string
}

export class RelaxService extends MemberService {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)

  meditations: Meditation[] = this.stored('meditations', () => [])
  meditationsPreferences: unknown[] = this.stored('meditationsPreferences', () => [])

  /** The held catalogue, fetched first when there is none or the refresh is forced. Never rejects. */
  async getMeditations(forceRefresh = false) {
    if (forceRefresh || this.meditations.length === 0) await this.fetch('meditations', '/meditations')
    return this.meditations
  }

  async getMeditationsPreferences(forceRefresh = false) {
    if (forceRefresh || this.meditationsPreferences.length === 0)
      await this.fetch('meditationsPreferences', '/meditations/preferences')
    return this.meditationsPreferences
  }

  /** The exercise of the catalogue that an activity stands for. */
  getExerciseObjectByActivityId(activityId?: number | string) {
    const meditation = this.meditations.find(({ activity }) => activity === activityId)
    return meditation && { meditationId: meditation.id }
  }

  private async fetch(field: 'meditations' | 'meditationsPreferences', path: string) {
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

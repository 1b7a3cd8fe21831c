import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { HttpFailure } from '../core/httpReply.ts'
import { MemberService } from '../core/memberService.ts'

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
    await this.refresh('meditations', '/meditations', forceRefresh)
    return this.meditations
  }

  async getMeditationsPreferences(forceRefresh = false) {
    await this.refresh('meditationsPreferences', '/meditations/preferences', forceRefresh)
    return this.meditationsPreferences
  }

  /** The exercise of the catalogue that an activity stands for. */
  getExerciseObjectByActivityId(activityId?: number | string) {
    const meditation = this.meditations.find(({ activity }) => activity === activityId)
    return meditation && { meditationId: meditation.id }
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

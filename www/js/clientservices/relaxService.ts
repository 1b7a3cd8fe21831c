import { reportCaught } from '../foundation/errors.ts'
import { service } from '../foundation/reactive.ts'
import { AuthHttp } from './authHttp.ts'
import { Environment } from './environmentService.ts'
import { HttpFailure } from './httpReply.ts'
import { MemberService } from './memberService.ts'

export interface Meditation {
  id: number
  title: string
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

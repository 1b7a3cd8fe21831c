import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { ProfileService } from '../account/profileService.ts'
import { TokenService } from '../core/tokenService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Practitioner } from './careTeam.ts'
import { CareTeamService } from './careTeamService.ts'
import { ConnectionService } from './connectionService.ts'
import { PractitionerService } from './practitionerService.ts'

/** In milliseconds. A talk is offered only where the answer comes soon. */
const PATIENCE = 8000

/** Leads from the yes to a coach's invitation to their first talk, over whatever screen shows meanwhile. */
export class CoachIntroduction extends Service {
  private readonly connections = service(ConnectionService)
  private readonly practitioners = service(PractitionerService)

  /** The server has connected them. Ends early when the member signs out. */
  async begin(coach: Practitioner) {
    const tokens = service(TokenService)
    const { session } = tokens
    service(CareTeamService).addPractitioner(coach)
    service(ProfileService).markAsPHIAccount()
    const patience = new Promise<boolean>((resolve) => setTimeout(() => resolve(false), PATIENCE))
    const asked = this.practitioners.checkCoachSelfScheduleAvailability(coach)
    broadcast('event:connectedToCoach')
    const hasTime = await service(OverlayService)
      .loading.showForPromise(Promise.race([asked, patience]))
      .catch(() => false)
    if (session !== tokens.session) return
    await this.connections.askAboutMessages(coach, hasTime)
    if (hasTime) await this.practitioners.openCoachSelfScheduleModal(coach)
  }
}

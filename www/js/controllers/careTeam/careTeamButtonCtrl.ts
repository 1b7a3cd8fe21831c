import { getTherapyBadgeCount, hasCoachNews } from '../../clientservices/careTeam/careTeamBadges.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

const MOST_FACES = 2

/** Whom the way to the care team shows: who has invited the member comes before everybody else. */
export class CareTeamButtonCtrl extends Controller {
  private readonly connections = service(CareTeamService)

  readonly pendingCoaches = this.derived(
    () => this.connections.getConnectionContext().invitedPractitioners?.filter(({ coach }) => coach) ?? [],
  )
  readonly careTeam = this.derived(() => {
    if (this.pendingCoaches.length > 0) return this.pendingCoaches
    const connected = this.connections.getConnectionContext().practitioners ?? []
    return [...connected].sort((a, b) => Number(b.coach) - Number(a.coach)).slice(0, MOST_FACES)
  })

  get hasPendingCoaches() {
    return this.pendingCoaches.length > 0
  }

  get hasNews() {
    return this.hasPendingCoaches || hasCoachNews() || getTherapyBadgeCount() > 0
  }
}

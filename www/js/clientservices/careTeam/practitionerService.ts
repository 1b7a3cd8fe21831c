import { Service, service } from '../../foundation/reactive.ts'
import { ModalStack } from '../../overlays/modalStack.ts'
import { RouterService } from '../shell/routerService.ts'
import { TherapyProductService } from '../therapy/therapyProductService.ts'
import type { Practitioner } from './careTeam.ts'
import { coachSelfSchedule, practitionerDetails, type DetailsHost } from './modals.ts'
import { ProgramTypeConfigurationService } from './programTypeConfigurationService.ts'

/** What members can do with their coach: read who they are, and book a first talk. */
export class PractitionerService extends Service {
  private readonly modals = service(ModalStack)
  private readonly products = service(TherapyProductService)
  private readonly programs = service(ProgramTypeConfigurationService)
  private readonly router = service(RouterService)

  get coachSelfScheduleModal() {
    return this.modals.byId('CoachSelfSchedule') ?? null
  }

  /** Who a connected coach is, with the way to their chat. */
  showPractitionerDetails(practitioner: Practitioner, host: DetailsHost) {
    return practitionerDetails.open({ practitioner, host })
  }

  /** Whether a coach has time for a first talk. */
  async checkCoachSelfScheduleAvailability({ id, organizationId }: Practitioner) {
    const program = await this.programs.getDefaultOrgProgramType(organizationId, true)
    const length = program && program.duration + program.internalDuration
    const { openSlots = [] } = await this.products.getClinicianAppointmentOpenSlots(id, length)
    return openSlots.length > 0
  }

  /** Lets the member book a first talk. Nothing opens where the router refuses the way, as it does offline. */
  async openCoachSelfScheduleModal(coach: Practitioner) {
    try {
      await this.router.go('app.coach-self-schedule.intro', { coach })
    } catch {
      return
    }
    await coachSelfSchedule.show()
  }

  /** Back to the care team, if the window is open. */
  async closeCoachSelfScheduleModal() {
    const modal = this.coachSelfScheduleModal
    if (!modal) return
    await this.router.go('app.careteam', {}, { replace: true, animate: false }).catch(() => {})
    await this.modals.close(modal)
  }
}

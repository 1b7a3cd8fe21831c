import { Service } from '../../foundation/reactive.ts'
import { notAvailable } from '../core/notAvailable.ts'
import type { Practitioner } from './careTeam.ts'

/** The screen over which the details of a coach open. */
export interface DetailsHost {
  /** The member's private chats, by the practitioner's id. */
  groupChatIds: Record<number, number>
}

export class PractitionerService extends Service {
  /** Who a connected coach is, with the way to their chat. */
  showPractitionerDetails(practitioner: Practitioner, host: DetailsHost): Promise<unknown>
  showPractitionerDetails() {
    return notAvailable()
  }

  /** Closes the window in which the member books a coach, over the care team's screen. */
  async closeCoachSelfScheduleModal() {}
}

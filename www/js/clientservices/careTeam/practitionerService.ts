import { Service } from '../../foundation/reactive.ts'

export class PractitionerService extends Service {
  /** Closes the window in which the member books a coach, over the care team's screen. */
  async closeCoachSelfScheduleModal() {}
}

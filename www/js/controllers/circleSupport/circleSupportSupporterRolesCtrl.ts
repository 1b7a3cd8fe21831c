import type { StateParams } from '../../app.routes.ts'
import { SupporterRolesCtrl } from './supporterRolesCtrl.ts'

/** How does the new one help? */
export class CircleSupportSupporterRolesCtrl extends SupporterRolesCtrl<StateParams['app.supporter-roles']> {
  readonly supporter = this.state.params.supporter ?? undefined

  async save() {
    try {
      await this.circle.createSupporter(this.supporter!)
      this.goToList()
    } catch {
      // The member has been told, and can try again.
    }
  }
}

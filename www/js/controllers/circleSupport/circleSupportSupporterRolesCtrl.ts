import type { NewSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { SupporterRolesCtrl } from './supporterRolesCtrl.ts'

/** How does the new one help? */
export class CircleSupportSupporterRolesCtrl extends SupporterRolesCtrl {
  readonly supporter = (this.state.params.supporter as NewSupporter | null) ?? undefined

  async save() {
    try {
      await this.circle.createSupporter(this.supporter!)
      this.goToList()
    } catch {
      // The member has been told, and can try again.
    }
  }
}

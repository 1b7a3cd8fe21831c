import type { Supporter } from '../../clientservices/circleSupport/supporter.ts'
import { BottomSheetDialog } from '../../clientservices/shell/bottomSheetDialog.ts'
import { service } from '../../foundation/reactive.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { menu } from '../../overlays/menu.ts'
import { t } from '../../texts.ts'
import { SupporterRolesCtrl } from './supporterRolesCtrl.ts'

/** Somebody in the circle, who helps in other ways now, has another name, or is to go. */
export class CircleSupportSupporterEditCtrl extends SupporterRolesCtrl {
  private readonly id = Number(this.state.params.id)
  readonly supporter = this.copy()
  private readonly before = JSON.stringify(this.supporter)

  override get canSave() {
    return super.canSave && JSON.stringify(this.supporter) !== this.before
  }

  async save() {
    try {
      await this.circle.updateSupporterRoles(this.id, this.supporter!.supporterRoles)
      this.goToList()
    } catch {
      // The member has been told, and can try again.
    }
  }

  override showActions() {
    const actions = menu([
      {
        text: t('EDIT_SUPPORTER_NAME'),
        icon: 'edit',
        run: () => void this.circle.goToCircleSupportEditName(this.id),
      },
      { text: t('REMOVE_SUPPORTER'), icon: 'trash', isDeletion: true, run: () => this.remove() },
    ])
    service(BottomSheetDialog).show(actions)
  }

  private copy(): Supporter | undefined {
    const supporter = this.circle.getSupporterById(this.id)
    return supporter && copyOf(supporter)
  }

  private async remove() {
    try {
      await this.circle.removeSupporter(this.id)
      this.goToList()
    } catch {
      // They stay.
    }
  }
}

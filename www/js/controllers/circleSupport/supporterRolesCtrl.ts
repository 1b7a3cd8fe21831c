import type { StateParams } from '../../app.routes.ts'
import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import type { SupporterRole } from '../../clientservices/circleSupport/supporter.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** Asks how somebody helps the member. */
export abstract class SupporterRolesCtrl<
  Params = StateParams['app.supporter-edit'],
> extends ScreenCtrl<Params> {
  protected readonly circle = service(CircleSupportService)
  readonly roles = this.circle.getRoles()
  /** Nobody when a link, or a reload, has not said who it is about. */
  abstract readonly supporter: { name: string; supporterRoles: SupporterRole[] } | undefined
  readonly choices = this.derived(() =>
    this.roles.map(({ id, title }) => ({ id, title, checked: this.chosen.some((role) => role.id === id) })),
  )

  private get chosen() {
    return this.supporter?.supporterRoles ?? []
  }

  override beforeEnter() {
    if (!this.supporter) void this.circle.goToCircleSupport({ replace: true })
  }

  get canSave() {
    return this.chosen.length > 0
  }

  choose(chosen: readonly { id: number }[]) {
    this.supporter!.supporterRoles = this.roles.filter(({ id }) => chosen.some((choice) => choice.id === id))
  }

  abstract save(): unknown
  /** What else can be done with somebody who is in the circle already. */
  showActions?(): void

  protected goToList() {
    if (!this.circle.backToMainState()) void this.circle.goToCircleSupport({ replace: true })
  }
}

import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { newSupporter, type NewSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { nameError } from './supporterName.ts'

/** Who is there for the member? One name is enough. */
export class CircleSupportWizardSupporterNamesCtrl extends ScreenCtrl {
  private readonly drafts = service(Drafts)
  /** Those that were named before, also when the app has ended meanwhile. */
  readonly supporters = copyOf(this.drafts.get('newSupporters') ?? [newSupporter()])

  errorOf(index: number) {
    return nameError(this.supporters[index]!.name, index === 0)
  }

  get canGoOn() {
    return this.supporters.every((_, index) => !this.errorOf(index))
  }

  name(supporter: NewSupporter, name: string) {
    supporter.name = name
    this.drafts.keep('newSupporters', this.supporters)
  }

  add() {
    this.supporters.push(newSupporter())
  }

  next() {
    if (!this.canGoOn) return
    const named = this.supporters
      .filter(({ name }) => name)
      .map((supporter, routeId) => ({ ...supporter, routeId }))
    this.drafts.keep('newSupporters', named)
    void service(CircleSupportService).goToWizardSupporterSetRoles(0, named)
  }
}

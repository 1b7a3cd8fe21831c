import { asNamed, newSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { SupporterNamesCtrl } from './supporterNamesCtrl.ts'

/** Who is there for the member? One name is enough. */
export class CircleSupportWizardSupporterNamesCtrl extends SupporterNamesCtrl {
  private readonly drafts = service(Drafts)
  readonly texts = {
    title: 'CIRCLE_OF_SUPPORT',
    heading: 'CIRCLE_OF_SUPPORT_WIZARD_SUPPORTER_NAME_HEADING',
    submit: 'NEXT',
  } as const
  /** Those that were named before, also when the app has ended meanwhile. */
  private readonly begun = this.drafts.get('newSupporters') ?? [newSupporter()]
  readonly supporters = copyOf(this.begun)

  override name(index: number, name: string) {
    this.supporters[index] = asNamed(this.begun[index], name)
    this.drafts.keep('newSupporters', this.supporters)
  }

  override add() {
    this.supporters.push(newSupporter())
  }

  submit() {
    if (!this.canSubmit) return
    const named = this.supporters
      .filter(({ name }) => name)
      .map((supporter, routeId) => ({ ...supporter, routeId }))
    this.drafts.keep('newSupporters', named)
    void this.circle.goToWizardSupporterSetRoles(0, named)
  }
}

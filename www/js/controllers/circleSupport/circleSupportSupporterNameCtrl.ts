import { asNamed, newSupporter } from '../../clientservices/circleSupport/supporter.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { service } from '../../foundation/reactive.ts'
import { copyOf } from '../../helpers/copyOf.ts'
import { SupporterNamesCtrl } from './supporterNamesCtrl.ts'

/** Who is to come into the circle? First those whom the wizard could not add. */
export class CircleSupportSupporterNameCtrl extends SupporterNamesCtrl {
  readonly texts = {
    title: 'ADD_SUPPORT',
    heading: 'CIRCLE_OF_SUPPORT_SUPPORTER_NAME_HEADING',
    submit: 'NEXT',
  } as const
  private readonly leftOver = service(Drafts)
    .get('newSupporters')
    ?.find(({ name }) => name)
  readonly supporters = [copyOf(this.leftOver ?? newSupporter())]

  override name(index: number, name: string) {
    this.supporters[index] = asNamed(this.leftOver, name)
  }

  submit() {
    if (this.canSubmit) void this.circle.goToSupporterSetRoles(this.supporters[0]!)
  }
}

import { CircleSupportService } from '../../clientservices/circleSupport/circleSupportService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'
import type { TextKey } from '../../texts.ts'

const LONGEST_NAME = 30

/** Asks for names: of one person, or, in the wizard, of several. */
export abstract class SupporterNamesCtrl extends ScreenCtrl {
  protected readonly circle = service(CircleSupportService)
  abstract readonly texts: { title: TextKey; heading: TextKey; submit: TextKey }
  abstract readonly supporters: { name: string }[]

  /** Only the first name has to be there. */
  errorOf(index: number): TextKey | undefined {
    const { name } = this.supporters[index]!
    if (name.length > LONGEST_NAME) return 'SUPPORTER_NAME_MAX_LENGTH_ERROR'
    return index === 0 && !name ? 'SUPPORTER_NAME_REQUIRED_ERROR' : undefined
  }

  get canSubmit() {
    return this.supporters.every((_, index) => !this.errorOf(index))
  }

  name(index: number, name: string) {
    this.supporters[index]!.name = name
  }

  abstract submit(): unknown
  /** One more field, where there may be several. */
  add?(): void
}

import { BACK_PRIORITY } from '../foundation/backButton.ts'
import { on } from '../foundation/events.ts'
import { newLayer } from '../foundation/layers.ts'
import { service, Service } from '../foundation/reactive.ts'
import { t } from '../texts.ts'
import { OverlayStack } from './overlayStack.ts'
import type { SheetChoice } from './views.ts'

export interface ActionSheetOptions {
  titleText?: string
  buttons: readonly SheetChoice[]
  cancelText?: string
  buttonClicked(index: number): void
  cancel?(): void
}

/** A menu of choices, one at a time. */
export class ActionSheet extends Service {
  private readonly overlays = service(OverlayStack)
  isShowing = false
  private cancel?: (() => void) | undefined

  constructor() {
    super()
    // Its choices belong to the screen below it, which a link or a push can replace.
    on('event:screenChanged', () => this.cancel?.())
  }

  /** Answers a function that takes the sheet away, or nothing while another sheet shows. */
  show(options: ActionSheetOptions): (() => void) | undefined {
    if (this.isShowing) return
    this.isShowing = true
    let isOpen = true
    const cancel = () => {
      hide()
      options.cancel?.()
    }
    const takeAway = this.overlays.add(
      {
        layer: newLayer(),
        level: 'free',
        view: {
          kind: 'sheet',
          title: options.titleText ?? '',
          choices: options.buttons,
          cancelText: options.cancelText ?? t('CANCEL'),
          choose: (index) => {
            hide()
            options.buttonClicked(index)
          },
          cancel,
          tapOutside: cancel,
        },
      },
      BACK_PRIORITY.sheet,
      cancel,
    )
    const hide = () => {
      // A caller may still hold this while the next sheet shows.
      if (isOpen) {
        this.isShowing = isOpen = false
        this.cancel = undefined
      }
      takeAway()
    }
    this.cancel = cancel
    return hide
  }
}

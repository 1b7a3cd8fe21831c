import { RouterService } from '../../clientservices/shell/routerService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** Stands in for a screen that cannot be shown: in a browser, the network may have been lost before it was loaded. */
export class PlaceholderCtrl extends ScreenCtrl {
  private wasLeft = false
  /** Nobody looks for help in a crisis in vain: its numbers are there, and can be called, without their page. */
  readonly numbers = this.state.name.startsWith('app.resources')
    ? t('CRISIS_NUMBERS')
        .match(/<hr>|<p>.*?<\/p>/g)
        ?.map(piecesOf)
    : undefined

  constructor(state: ScreenState) {
    super(state)
    this.on('event:online', () => this.isShown && this.tryAgain())
  }

  override beforeEnter() {
    if (this.wasLeft) this.tryAgain()
  }

  override left() {
    this.wasLeft = true
  }

  tryAgain() {
    void service(RouterService).renew()
  }
}

/** What shows markup may be missing, too. The line between two parts has no pieces. */
function piecesOf(paragraph: string) {
  const pieces = paragraph.matchAll(/(?:<a href="([^"]*)">)?([^<>]+)(?=<|$)/g)
  return [...pieces].map(([, address, text]) => ({ address, text }))
}

import { AccessibilityService } from '../clientservices/core/accessibilityService.ts'
import { BACK_PRIORITY } from '../foundation/backButton.ts'
import { on } from '../foundation/events.ts'
import { newLayer } from '../foundation/layers.ts'
import { service, Service } from '../foundation/reactive.ts'
import { t } from '../texts.ts'
import { OverlayStack, type Overlay } from './overlayStack.ts'

/** Shorter than this, an overlay is a flash that only startles. */
const SHORTEST = 600

/** Blocks the page while something runs. One at a time. */
export class Loading extends Service {
  private readonly overlays = service(OverlayStack)
  private readonly accessibility = service(AccessibilityService)
  protected readonly level: Overlay['level'] = 'free'
  private takeAway?: () => void

  constructor() {
    super()
    // It waits for a member who has gone, perhaps for a minute, and the next one could not sign in.
    on('event:signedOut', () => this.level === 'free' && this.hide())
  }

  get isShowing() {
    return this.takeAway !== undefined
  }

  show(text?: string) {
    if (this.takeAway) return
    this.accessibility.speak(text ?? t('LOADING'))
    this.takeAway = this.overlays.add(
      {
        layer: newLayer(),
        level: this.level,
        view: { kind: 'loading', text },
      },
      BACK_PRIORITY.modalPopup,
      () => {},
    )
  }

  hide() {
    this.takeAway?.()
    this.takeAway = undefined
  }

  /** Settles as the given promise does, once the overlay has gone. */
  async showForPromise<T>(promise: Promise<T>, text?: string): Promise<T> {
    this.show(text)
    const { takeAway } = this
    const shortest = new Promise((resolve) => setTimeout(resolve, SHORTEST))
    try {
      return await promise
    } finally {
      await shortest
      // Another one may show by now, after a sign-out.
      if (takeAway === this.takeAway) this.hide()
    }
  }
}

/** Covers the passcode lock too. What runs below neither stands in its way nor takes it away. */
export class LoadingOverLock extends Loading {
  protected override readonly level = 'overLock'
}

import { AccessibilityService, TEXT_SIZE_BUCKETS } from '../../clientservices/core/accessibilityService.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { broadcast, on } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'

const SETTLES_AFTER = 500

/** Fits the page to the screen reader and to the text size of the phone. */
export class PageAccessibility extends Service {
  private readonly accessibility = service(AccessibilityService)
  private lastState?: boolean

  constructor() {
    super()
    on('event:screenReaderStatusChanged', ({ isScreenReaderRunning }) => {
      this.lastState = isScreenReaderRunning
      setTimeout(() => void this.update(), SETTLES_AFTER)
    })
  }

  async update() {
    try {
      await this.fit()
    } catch (error) {
      reportCaught(error, 'The page does not follow the accessibility settings of the phone')
    }
  }

  private async fit() {
    const { usingScreenReader } = await this.accessibility.initialize()
    const hasSwitched = this.lastState !== undefined && this.lastState !== usingScreenReader
    this.lastState = usingScreenReader
    document.body.classList.toggle('accessibility-using-screen-reader', usingScreenReader)

    const { className } = await this.accessibility.getCurrentTextSizeBucket()
    const root = document.documentElement.classList
    root.remove(...TEXT_SIZE_BUCKETS.map((bucket) => bucket.className))
    root.add(className)
    if (hasSwitched) broadcast('event:accessibilityModeSwitched')
  }
}

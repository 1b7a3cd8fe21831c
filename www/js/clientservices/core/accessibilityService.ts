import { broadcast, once } from '../../foundation/events.ts'
import { Service } from '../../foundation/reactive.ts'
import { screenReader } from '../../platform/screenReader.ts'
import { textSize } from '../../platform/textSize.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** Tells whether a screen reader runs. */
    'event:accessibilityServiceInitialized': boolean
    'event:screenReaderStatusChanged': { isScreenReaderRunning: boolean }
  }
}

interface TextSizeBucket {
  readonly index: number
  /** The class of the page root that sizes all texts. */
  readonly className: string
  /** In per cent of the system's default size. */
  readonly highestZoom: number
}

/** The names are those of iOS, whose default size reports up to 106 per cent. */
export const TEXT_SIZE_BUCKETS: readonly TextSizeBucket[] = [
  { index: 0, className: 'text-zoom-default', highestZoom: 106 },
  { index: 1, className: 'text-zoom-large', highestZoom: 119 },
  { index: 2, className: 'text-zoom-xlarge', highestZoom: 131 },
  { index: 3, className: 'text-zoom-xxlarge', highestZoom: 144 },
  { index: 4, className: 'text-zoom-xxxlarge', highestZoom: 174 },
  { index: 5, className: 'text-zoom-accessibility-medium', highestZoom: Infinity },
]

/** Whether a screen reader runs, what it is to say, and how large the texts are. */
export class AccessibilityService extends Service {
  initialized = false
  usingScreenReader = false
  currentTextSizeBucket = TEXT_SIZE_BUCKETS[0]!
  private isFollowing = false

  /** Fulfilled once it is known whether a screen reader runs. May be called again at any time. */
  async initialize() {
    this.usingScreenReader = (await screenReader.isRunning()) ?? false
    this.initialized = true
    this.followChanges()
    broadcast('event:accessibilityServiceInitialized', this.usingScreenReader)
    return this
  }

  private followChanges() {
    if (this.isFollowing) return
    this.isFollowing = true
    screenReader.onChange((isScreenReaderRunning) => {
      if (isScreenReaderRunning === this.usingScreenReader) return
      this.usingScreenReader = isScreenReaderRunning
      broadcast('event:screenReaderStatusChanged', { isScreenReaderRunning })
    })
  }

  /** Runs the function once the state is known: now, or on `event:accessibilityServiceInitialized`. */
  onceInitialized(run: () => void) {
    if (this.initialized) run()
    else once('event:accessibilityServiceInitialized', run)
  }

  /** Queue mode 0 interrupts what is being spoken. */
  speak(text: string, queueMode = 1) {
    screenReader.speak(text, queueMode === 0)
  }

  async getCurrentTextSizeBucket() {
    const zoom = await textSize.preferredZoom()
    if (zoom !== undefined)
      this.currentTextSizeBucket = TEXT_SIZE_BUCKETS.find(({ highestZoom }) => zoom <= highestZoom)!
    return this.currentTextSizeBucket
  }
}

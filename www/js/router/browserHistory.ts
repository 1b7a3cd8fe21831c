import { watch } from 'vue'
import type { Entry } from './entry.ts'
import type { Router } from './router.ts'

/**
 * Keeps the browser's history in step with the app's, so that the browser's buttons work and an address can
 * be typed or shared. Every entry of the browser's history carries its place in the row.
 */
export class BrowserHistory<Name extends string> {
  private readonly router: Router<Name>
  private readonly goBack: () => boolean
  /** What each place showed, as far as it can still be returned to. */
  private shown: (Entry<Name> | undefined)[] = []
  private place = placeInBar() ?? 0
  /** The browser moves on the app's behalf. */
  private isTravelling = false
  /** What was shown so far is to go from the browser's history. */
  private isBeginning = false
  /** The app moves on the browser's behalf, which has its place already. */
  private isFollowing = true

  /** `goBack` is the app's own back button; false when it has nowhere to go. */
  constructor(router: Router<Name>, goBack: () => boolean) {
    this.router = router
    this.goBack = goBack
  }

  /**
   * Opens the address that the page was called with, or the other one where that is refused. When nobody is
   * signed in, a refused address is of a session that is over, and so are those before it.
   */
  async start(otherwise: string, isSignedIn: boolean) {
    const isReload = this.place > 0
    // A spare place below the first screen: from there a step back leaves the page, whatever lies over it.
    if (!isReload) {
      history.replaceState({ place: 0 }, '')
      history.pushState({ place: ++this.place }, '')
    }
    addEventListener('popstate', () => void this.browserMoved())
    watch(
      () => [this.router.current, this.router.current?.address],
      () => this.catchUp(),
    )
    await this.follow(async () => {
      await this.router.open(addressInBar()).catch(() => this.router.settled)
      // Else a link has been opened meanwhile, in place of the address.
      if (this.router.current) return
      this.isBeginning = isReload && !isSignedIn
      await this.router.open(otherwise)
    })
  }

  /** With the screen that is shown: none of the browser's buttons leads to an earlier one any more. */
  beginAnew() {
    this.shown = []
    this.isBeginning = true
    this.catchUp()
  }

  private async browserMoved() {
    const place = placeInBar()
    const isBack = place !== undefined && place < this.place
    // A slow screen that the browser has left again: the app never did leave the one before.
    const isOnlyAskedFor = isBack && this.shown[place] === this.router.current
    // Without a place the address was typed: the browser has put it after the current one.
    this.place = place ?? this.place + 1
    if (this.isTravelling) {
      this.isTravelling = false
      this.catchUp()
    } else if (isBack && !isOnlyAskedFor && this.goBack()) {
      await this.router.settled
      this.catchUp()
    } else if (place === 0) {
      history.back()
    } else {
      const entry = place === undefined ? undefined : this.shown[place]
      const direction = isBack ? 'back' : 'forward'
      // The app may not know the way back that the browser takes, as after a reload: then none leads forward again.
      const options = { direction, replace: isBack } as const
      await this.follow(() =>
        entry ? this.router.go(entry.name, entry.params, options) : this.router.open(addressInBar(), options),
      )
    }
  }

  private async follow(change: () => Promise<void>) {
    this.isFollowing = true
    await change().catch(() => {})
    this.catchUp()
    this.isFollowing = false
  }

  /** Brings the browser to the screen that the app shows. */
  private catchUp() {
    const { current } = this.router
    if (!current || this.isTravelling) return
    // What is pushed at the lowest place takes the place of all above it.
    if (this.isBeginning && this.place > 0) return this.travelTo(0)
    this.isBeginning = false
    const place = this.shown.lastIndexOf(current)
    if (place >= 0 && place !== this.place) return this.travelTo(place)
    const isNew = place < 0 && !this.isFollowing && !this.shown[this.place]?.isLeftOut
    if (isNew) this.place++
    if (place < 0) {
      this.shown.length = this.place
      this.shown.push(current)
    }
    // Nothing leads back past a root: the records of the screens before it are let go.
    if (!current.from) this.shown.fill(undefined, 0, this.place)
    const write = isNew ? 'pushState' : 'replaceState'
    history[write]({ place: this.place }, '', `#${current.address}`)
  }

  private travelTo(place: number) {
    this.isTravelling = true
    history.go(place - this.place)
  }
}

const addressInBar = () => location.hash.slice(1)
const placeInBar = () => (history.state as { place?: number } | null)?.place

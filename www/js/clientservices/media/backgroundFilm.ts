import { Service, service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { AccountService } from '../account/accountService.ts'
import { RouterService } from '../shell/routerService.ts'

/** A film keeps the phone awake. One that holds health information must be able to lock itself. */
const LONGEST_PLAY = 60_000

/** Plays the film behind the pages where nothing covers it: on Home and on the sign-in screen. */
export abstract class BackgroundFilm extends Service {
  protected readonly account = service(AccountService)
  protected readonly router = service(RouterService)
  inVideoSession = false
  /** The film is large: the first screen comes before it. */
  isFilmDue = false
  private pauseTimer?: ReturnType<typeof setTimeout>

  /** Does nothing on other screens and during a video call, unless it is forced. */
  playVideo(force = false) {
    const name = this.router.current?.name
    const isInSight = name === 'app.home' || name === 'app.login'
    if (!this.isFilmDue || (!force && (!isInSight || this.inVideoSession))) return
    bgVideo.play()
    if (name === 'app.home' && this.account.isPHI())
      this.pauseTimer ??= setTimeout(() => this.pauseVideo(), LONGEST_PLAY)
    else this.stopTimer()
  }

  pauseVideo() {
    bgVideo.pause()
    this.stopTimer()
  }

  private stopTimer() {
    clearTimeout(this.pauseTimer)
    this.pauseTimer = undefined
  }
}

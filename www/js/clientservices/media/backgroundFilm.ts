import { onNowOrLater } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { files } from '../../platform/files.ts'
import { AccountService } from '../account/accountService.ts'
import { PreferencesService } from '../account/preferencesService.ts'
import { Environment } from '../core/environmentService.ts'
import { MemberService } from '../core/memberService.ts'
import { PasscodeLock } from '../memberSession/passcodeLock.ts'
import { RouterService } from '../shell/routerService.ts'
import { backgroundVideos, type BackgroundVideo } from './backgroundVideo.ts'
import { Downloads, WAVES } from './downloads.ts'

/** A film keeps the phone awake. One that holds health information must be able to lock itself. */
const LONGEST_PLAY = 60_000

/** The film that the member has chosen. It plays where no page covers it: on Home and on the sign-in screen. */
export class BackgroundFilm extends MemberService {
  private readonly account = service(AccountService)
  private readonly preferences = service(PreferencesService)
  private readonly downloads = service(Downloads)
  private readonly environment = service(Environment)
  private readonly router = service(RouterService)
  shownFilm = this.stored('shownFilm', () => WAVES)
  isBackgroundVideoInitialized = this.held('isBackgroundVideoInitialized', () => false)
  /** The theme that was tapped last: a film that comes late does not take its place. */
  latestChoice?: string
  /** The film of a theme that is being chosen. The phone may not have it yet, but a picture of it. */
  previewedFilm?: string
  inVideoSession = false
  /** The film is large: the first screen comes before it. */
  isFilmDue = false
  private pauseTimer?: ReturnType<typeof setTimeout>

  constructor() {
    super()
    onNowOrLater('event:userContextInitialized', ({ creatingAccount }) => {
      if (!this.environment.isAndroid() || !creatingAccount) void this.showChosen()
    })
  }

  /** At the start, before any film is fetched: what the last run knew. A user context may know better. */
  initStorageLocation() {
    return this.showChosen()
  }

  override logout() {
    super.logout()
    bgVideo.setVideo()
  }

  /** Every theme, the one that came with the app first. */
  getBackgroundVideos() {
    return backgroundVideos()
  }

  getCurrentBackgroundVideo(): BackgroundVideo {
    const [waves, ...others] = backgroundVideos()
    return others.find(({ filename }) => filename === this.shownFilm) ?? waves!
  }

  /** The file of the film whose picture stands behind windows. */
  get filmInView() {
    return this.previewedFilm ?? this.shownFilm
  }

  /** Shows the theme that the member has chosen, if this phone has it. */
  initializeBackgroundVideo() {
    this.isBackgroundVideoInitialized = true
    const chosen = this.preferences.getUserPreference('background_video') ?? 'waves'
    const theme = backgroundVideos().find(({ code }) => code === chosen)
    if (!theme) return undefined
    const { filename, blurMethod } = theme
    return this.setBackgroundVideo(this.downloads.isDownloaded(filename) ? filename : WAVES, blurMethod)
  }

  async setBackgroundVideo(filename: string, blurMethod: BackgroundVideo['blurMethod']) {
    if (!this.downloads.isDownloaded(filename))
      return console.warn(`File is not downloaded: [${filename}], can not set as video.`)
    this.shownFilm = filename
    this.store('shownFilm')
    if (filename === WAVES) return bgVideo.setVideo()
    const address = await files.address(`backgrounds/${filename}`)
    // Another may have been chosen meanwhile.
    if (address && this.shownFilm === filename) bgVideo.setVideo(address, blurMethod)
  }

  /** Does nothing on other screens and during a video call, unless it is forced. Home's rests under the lock. */
  playVideo(force = false) {
    if (this.router.current?.name !== 'app.home') this.play(force)
    else service(PasscodeLock).whenOpen(() => this.play(force))
  }

  pauseVideo() {
    bgVideo.pause()
    this.stopTimer()
  }

  private play(force: boolean) {
    const name = this.router.current?.name
    const isInSight = name === 'app.home' || name === 'app.login'
    if (!this.isFilmDue || (!force && (!isInSight || this.inVideoSession))) return
    bgVideo.play()
    if (name === 'app.home' && this.account.isPHI())
      this.pauseTimer ??= setTimeout(() => this.pauseVideo(), LONGEST_PLAY)
    else this.stopTimer()
  }

  private stopTimer() {
    clearTimeout(this.pauseTimer)
    this.pauseTimer = undefined
  }

  private async showChosen() {
    await this.downloads.checkExistingFiles()
    if (this.account.isLoggedIn()) await this.initializeBackgroundVideo()
  }
}

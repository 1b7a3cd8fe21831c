import { AccountService } from '../../clientservices/account/accountService.ts'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { BackgroundFilm } from '../../clientservices/media/backgroundFilm.ts'
import type { BackgroundVideo } from '../../clientservices/media/backgroundVideo.ts'
import { Downloads, WAVES } from '../../clientservices/media/downloads.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'

/** The places that can move behind the pages. The phone fetches a film when it is first chosen. */
export class BackgroundsCtrl extends ScreenCtrl {
  private readonly account = service(AccountService)
  private readonly downloads = service(Downloads)
  private readonly film = service(BackgroundFilm)
  private readonly preferences = service(PreferencesService)
  readonly videos = this.film.getBackgroundVideos()
  /** The code of the one whose remove button shows. */
  openVideo?: string

  constructor(state: ScreenState) {
    super(state)
    void this.downloads.checkExistingFiles()
  }

  /** The waves, as long as this phone does not have the chosen one. */
  isActive({ code }: BackgroundVideo) {
    const chosen = this.preferences.getUserPreference('background_video')
    const shown = this.videos.find((video) => video.code === chosen && this.isDownloaded(video))
    return code === (shown ?? this.videos[0]!).code
  }

  isDownloaded({ filename }: BackgroundVideo) {
    return this.downloads.isDownloaded(filename)
  }

  isDownloading({ filename }: BackgroundVideo) {
    return this.downloads.isDownloading(filename)
  }

  getDownloadPercentage({ filename }: BackgroundVideo) {
    return this.downloads.getDownloadPercentage(filename)
  }

  /** The waves came with the app. */
  canRemove(video: BackgroundVideo) {
    return video.filename !== WAVES && this.isDownloaded(video)
  }

  /** A download goes on when the member leaves the screen, and its film then takes its place. */
  async selectVideo(video: BackgroundVideo) {
    this.film.latestChoice = video.code
    if (this.isDownloading(video)) return
    const member = this.account.getUserId()
    // Somebody else may use the phone by the end of it.
    const isStillHere = () => this.account.getUserId() === member
    try {
      await this.downloads.downloadBackgroundVideo(video.filename)
    } catch (error) {
      console.warn('There was an error downloading the file.', error)
      if (isStillHere()) service(GeneralService).showToast(t('RELAX_DOWNLOAD_PERMISSION_ERROR'))
      return
    }
    if (isStillHere() && this.film.latestChoice === video.code) await this.apply(video)
  }

  async removeDownload(video: BackgroundVideo) {
    const isConfirmed = await service(OverlayService).popup.confirm({
      template: t('BACKGROUND_VIDEO_REMOVE_PROMPT'),
      okText: t('REMOVE'),
    })
    if (!isConfirmed) return
    const wasActive = this.isActive(video)
    await this.downloads.removeBackgroundVideo(video.filename)
    this.openVideo = undefined
    if (wasActive && !this.isDownloaded(video)) await this.apply(this.videos[0]!)
  }

  /** To the left shows the remove button of a row, to the right hides it. */
  elementDragged(video: BackgroundVideo, direction: 'left' | 'right') {
    if (direction === 'left' && this.canRemove(video)) this.openVideo = video.code
    else if (this.openVideo === video.code) this.openVideo = undefined
  }

  private async apply({ code, bgAudio, filename, blurMethod }: BackgroundVideo) {
    const saved = this.preferences.setUserPreference('background_video', code)
    if (bgAudio) void this.preferences.setUserPreference('bg_audio_src', bgAudio)
    await this.film.setBackgroundVideo(filename, blurMethod)
    // The old choice is in force again.
    if ((await saved) === 'refused') await this.film.initializeBackgroundVideo()
  }
}

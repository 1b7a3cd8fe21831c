import { onNowOrLater } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { audio, type AudioPlayer, type PlayerStatus } from '../../platform/audio.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { files } from '../../platform/files.ts'
import { AccountService } from '../account/accountService.ts'
import { backgroundVideos, type BackgroundVideo } from './backgroundVideo.ts'
import { Downloads, WAVES } from './downloads.ts'
import { isFileName } from './fileNames.ts'

type OnStatus = (status: PlayerStatus) => void

/** Sounds and videos: plays them, and keeps those that were downloaded. */
export class MediaService extends Downloads {
  private readonly account = service(AccountService)
  private shownFilm = WAVES
  private isBackgroundVideoInitialized = false
  /** The film of a theme that is being chosen. The phone may not have it yet, but a picture of it. */
  previewedFilm?: string

  constructor() {
    super()
    onNowOrLater('event:userContextInitialized', ({ creatingAccount }) => {
      if (this.environment.isAndroid() && creatingAccount) return
      if (!this.checkExistingFiles() && !this.isBackgroundVideoInitialized) this.initializeBackgroundVideo()
    })
  }

  /** Without a network no user context will arrive, which otherwise starts the look for files. */
  initStorageLocation() {
    if (!this.environment.isOnline()) this.checkExistingFiles()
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
    const chosen = this.account.getUserPreference('background_video') ?? 'waves'
    const theme = backgroundVideos().find(({ code }) => code === chosen)
    if (!theme) return
    const { filename, blurMethod } = theme
    void this.setBackgroundVideo(this.isDownloaded(filename) ? filename : WAVES, blurMethod)
  }

  async setBackgroundVideo(filename: string, blurMethod: BackgroundVideo['blurMethod']) {
    if (!this.isDownloaded(filename))
      return console.warn(`File is not downloaded: [${filename}], can not set as video.`)
    this.shownFilm = filename
    if (filename === WAVES) return bgVideo.setVideo()
    const address = await files.address(`backgrounds/${filename}`)
    // Another may have been chosen meanwhile.
    if (address && this.shownFilm === filename) bgVideo.setVideo(address, blurMethod)
  }

  /** A player for a file of the app or an address; none where nothing can play it. */
  loadMedia(source: string, onStatus?: OnStatus): AudioPlayer | undefined {
    return audio.open(source, onStatus)
  }

  /** The same for a narration: that of the phone, or else the server's. Rejects when there is neither. */
  async loadMeditationMedia(filename: string, onStatus?: OnStatus) {
    // The phone may have it although nobody has looked yet: after a start on this very screen.
    const address = isFileName(filename) && (await files.address(`meditations/${filename}`))
    return audio.open(address || (await this.getStreamingAppMeditationURL(filename)).url, onStatus)
  }

  /** The same for what the member has spoken, by the path of its file. */
  async loadRecording(path: string, onStatus?: OnStatus) {
    const address = await files.address(path)
    return address === undefined ? undefined : audio.open(address, onStatus)
  }

  /** What the member has spoken, whole. Rejects when there is no such file. */
  async getCacheRecordingBinary(path: string) {
    const content = await files.read(path)
    if (!content) throw new Error('There is no such recording')
    return content.arrayBuffer()
  }

  /** From 0 to 1. */
  getMediaProgress(player?: AudioPlayer) {
    const duration = player?.getDuration() ?? 0
    return player && duration > 0 ? Math.round((player.getCurrentPosition() / duration) * 100) / 100 : 0
  }
}

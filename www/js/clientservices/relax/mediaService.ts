import { Service } from '../../foundation/reactive.ts'
import { audio, type AudioPlayer, type PlayerStatus } from '../../platform/audio.ts'
import { notAvailable } from '../core/notAvailable.ts'
import type { BackgroundVideo } from './backgroundVideo.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** From 0 to 1. */
    'event:downloadProgress': { filename: string; progress: number; complete: boolean }
    'event:downloadRemoved': string
  }
}

/** It came with the app. */
const WAVES = 'waves.mp4'

/** Sounds and videos: plays them, and keeps those that were downloaded. */
export class MediaService extends Service {
  private readonly currentBackgroundVideo: BackgroundVideo = {
    name: '',
    code: 'waves',
    filename: WAVES,
    blurMethod: 'light',
  }

  /** Finds the folder for downloads. */
  initStorageLocation() {}

  /** Every theme, the one that came with the app first. */
  getBackgroundVideos(): BackgroundVideo[] {
    return []
  }

  getCurrentBackgroundVideo() {
    return this.currentBackgroundVideo
  }

  /** Shows the theme that the member has chosen, if this phone has it. */
  initializeBackgroundVideo() {}

  setBackgroundVideo(filename: string, blurMethod: BackgroundVideo['blurMethod']): void
  setBackgroundVideo() {}

  /** Fulfilled when the phone has the file. */
  downloadBackgroundVideo(filename: string): Promise<void>
  downloadBackgroundVideo() {
    return notAvailable()
  }

  removeBackgroundVideo(filename: string): Promise<void>
  removeBackgroundVideo() {
    return notAvailable()
  }

  isDownloaded(filename: string) {
    return filename === WAVES
  }

  isDownloading(filename: string): boolean
  isDownloading() {
    return false
  }

  /** In whole percent. */
  getDownloadPercentage(filename: string): number
  getDownloadPercentage() {
    return 0
  }

  /** A player for a file of the app or an address; none where nothing can play it. */
  loadMedia(source: string, onStatus?: (status: PlayerStatus) => void): AudioPlayer | undefined {
    return audio.open(source, onStatus)
  }

  /** From 0 to 1. */
  getMediaProgress(player?: AudioPlayer) {
    const duration = player?.getDuration() ?? 0
    return player && duration > 0 ? Math.round((player.getCurrentPosition() / duration) * 100) / 100 : 0
  }
}

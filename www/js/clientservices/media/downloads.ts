import { broadcast } from '../../foundation/events.ts'
import { Service, service } from '../../foundation/reactive.ts'
import { files } from '../../platform/files.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { Environment } from '../core/environmentService.ts'
import { isFileName } from './fileNames.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:downloadProgress': DownloadProgress
    'event:downloadRemoved': string
  }
}

export interface DownloadProgress {
  filename: string
  /** From 0 to 1. */
  progress: number
  complete: boolean
}

const FOLDERS = { meditations: '/media/meditationURL', backgrounds: '/media/backgroundVideoURL' }
export type DownloadFolder = keyof typeof FOLDERS

/** The film that came with the app. */
export const WAVES = 'waves.mp4'
/** Screens show the progress in numbers: more often than this, nobody can read them. */
const REDRAW_EVERY = 250

/** The narrations and films that this phone has, and those on their way. */
export class Downloads extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly environment = service(Environment)
  /** By name, whatever the folder. */
  private readonly downloadedFiles = new Set<string>()
  private readonly downloadingFiles = new Map<string, DownloadProgress>()
  private readonly downloads = new Map<string, Promise<void>>()
  private look?: Promise<void>

  /** Looks for what earlier runs have downloaded: once, and offline each time. Fulfilled when that is known. */
  checkExistingFiles() {
    if (!this.look || !this.environment.isOnline()) this.look = this.findFiles()
    return this.look
  }

  isDownloaded(filename: string) {
    return filename === WAVES || this.downloadedFiles.has(filename)
  }

  isDownloading(filename: string) {
    return this.downloadingFiles.has(filename)
  }

  /** In whole percent. */
  getDownloadPercentage(filename: string) {
    return Math.round((this.downloadingFiles.get(filename)?.progress ?? 0) * 100)
  }

  /**
   * Fulfilled when the phone has the file, and rejected however else it ends: with the server's answer when that
   * gives no address.
   */
  downloadMeditationFile(filename: string) {
    return this.download('meditations', filename)
  }

  downloadBackgroundVideo(filename: string) {
    return this.download('backgrounds', filename)
  }

  removeMeditationFile(filename: string) {
    return this.remove('meditations', filename)
  }

  removeBackgroundVideo(filename: string) {
    return this.remove('backgrounds', filename)
  }

  /** An address under which the narration can be played for a while. */
  async getStreamingAppMeditationURL(filename: string) {
    return this.getSignedAddress('meditations', filename)
  }

  /** In bytes. */
  getMeditationFileSize(filename: string) {
    return files.size(`meditations/${filename}`)
  }

  private async findFiles() {
    for (const folder of Object.keys(FOLDERS))
      for (const name of await files.list(folder)) this.downloadedFiles.add(name)
  }

  private download(folder: DownloadFolder, filename: string) {
    if (this.isDownloaded(filename)) return Promise.resolve()
    const download =
      this.downloads.get(filename) ??
      this.fetchFile(folder, filename).finally(() => {
        this.downloads.delete(filename)
        this.downloadingFiles.delete(filename)
      })
    this.downloads.set(filename, download)
    return download
  }

  private async fetchFile(folder: DownloadFolder, filename: string) {
    let drawnAt = 0
    const tell = (progress: number, complete = false) => {
      const state = { filename, progress, complete }
      if (Date.now() - drawnAt >= REDRAW_EVERY) {
        drawnAt = Date.now()
        this.downloadingFiles.set(filename, state)
      }
      return state
    }
    tell(0)
    const { url } = await this.getSignedAddress(folder, filename)
    const isComplete = await files.download(url, `${folder}/${filename}`, (progress) =>
      broadcast('event:downloadProgress', tell(progress)),
    )
    if (!isComplete) throw new Error('The file did not arrive')
    this.downloadedFiles.add(filename)
    broadcast('event:downloadProgress', tell(1, true))
  }

  private async remove(folder: DownloadFolder, filename: string) {
    if (!isFileName(filename) || !(await files.remove(`${folder}/${filename}`))) return
    this.downloadedFiles.delete(filename)
    broadcast('event:downloadRemoved', filename)
  }

  private async getSignedAddress(folder: DownloadFolder, filename: string) {
    if (!isFileName(filename)) throw new Error('This is not the name of a file')
    return (await this.authHttp.get<{ url: string }>(FOLDERS[folder], { params: { filename } })).data
  }
}

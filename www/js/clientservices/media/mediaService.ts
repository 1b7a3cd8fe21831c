import { Service, service } from '../../foundation/reactive.ts'
import { audio, type AudioPlayer, type PlayerStatus } from '../../platform/audio.ts'
import { files } from '../../platform/files.ts'
import { secretFiles } from '../../platform/secretFiles.ts'
import { Downloads } from './downloads.ts'
import { isFileName } from './fileNames.ts'

type OnStatus = (status: PlayerStatus) => void

/** Players for all sounds. */
export class MediaService extends Service {
  private readonly downloads = service(Downloads)

  /** A player for a file of the app or an address; none where nothing can play it. */
  loadMedia(source: string, onStatus?: OnStatus): AudioPlayer | undefined {
    return audio.open(source, onStatus)
  }

  playsOgg() {
    return audio.playsOgg()
  }

  /** The same for a narration: that of the phone, or else the server's. Rejects when there is neither. */
  async loadMeditationMedia(filename: string, onStatus?: OnStatus) {
    // The phone may have it although nobody has looked yet: after a start on this very screen.
    const address = isFileName(filename) && (await files.address(`meditations/${filename}`))
    return audio.open(address || (await this.downloads.getStreamingAppMeditationURL(filename)).url, onStatus)
  }

  /** The same for what the member has spoken, by the path of its file. */
  async loadRecording(path: string, onStatus?: OnStatus) {
    const address = await secretFiles.address(path)
    return address === undefined ? undefined : audio.open(address, onStatus)
  }

  /** What the member has spoken, whole; none when it is gone. Rejects while it cannot be read. */
  async getCacheRecordingBinary(path: string) {
    return (await secretFiles.read(path))?.arrayBuffer()
  }

  /** From 0 to 1. */
  getMediaProgress(player?: AudioPlayer) {
    const duration = player?.getDuration() ?? 0
    return player && duration > 0 ? Math.round((player.getCurrentPosition() / duration) * 100) / 100 : 0
  }
}

import { Service } from '../../foundation/reactive.ts'
import { notAvailable } from '../core/notAvailable.ts'

export interface VideoResult {
  status: string
  /** How much was watched. */
  percentage: number
}

/** Plays a video over the whole screen. Fulfilled when it is closed. */
export class VideoService extends Service {
  playVideo(video: string | { videoId?: string; url?: string }): Promise<VideoResult>
  playVideo() {
    return notAvailable()
  }

  playVideoById(videoId: string) {
    return this.playVideo({ videoId })
  }
}

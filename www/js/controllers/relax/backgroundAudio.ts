/*
 * Loops one sound file whose loudness is the member's volume times a fade share, so that either
 * can change without losing the other. The constructor loads the file silent; fadeIn starts it and
 * raises the share, while fadeOut lowers the share and leaves the player running at volume 0.
 * Without a player, the share and the volume are still kept up to date.
 */
import { markRaw } from 'vue'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { AudioPlayer, PlayerStatus } from '../../platform/audio.ts'

const FADE = 3000
const FADE_STEP = 30
const SAVED_AFTER = 500

/** The sound behind an exercise. It comes and goes softly, as loud as the member likes it. */
export class BackgroundAudio extends Controller {
  private readonly preferences = service(PreferencesService)
  private readonly player?: AudioPlayer
  /**
   * Only a missing preference falls back to 0.2; a saved '0' stays silent.
   */
  volume = Number(this.preferences.getUserPreference('soundscape_volume') ?? 0.2)
  isStarted = false
  /** How far it has faded in, from 0 to 1. */
  private share = 0
  private goal: 0 | 1 = 0
  private stopFading = () => {}
  private saving?: ReturnType<typeof setTimeout>

  /** The name may come out of a link. */
  constructor(source: string, onStatus?: (status: PlayerStatus) => void) {
    super()
    const media = service(MediaService)
    const ending = service(Environment).isIos() || !media.playsOgg() ? 'aifc' : 'ogg'
    // Encoding keeps the name within one path segment: 'a/b' becomes 'a%2Fb'.
    const address = `img/background-sounds/${encodeURIComponent(source)}.${ending}`
    const player = media.loadMedia(address, onStatus)
    this.player = player && markRaw(player)
    this.player?.setVolume(0)
    this.onEnd(() => this.player?.release())
  }

  play() {
    this.player?.play({ playAudioWhenScreenIsLocked: true, numberOfLoops: 1000 })
  }

  pause() {
    this.player?.pause()
  }

  fadeIn() {
    this.isStarted = true
    this.play()
    this.fadeTo(1)
  }

  fadeOut() {
    this.fadeTo(0)
  }

  bgVolumeChanged(volume: number) {
    this.volume = volume
    this.player?.setVolume(volume * this.share)
    clearTimeout(this.saving)
    // Also when the member leaves meanwhile.
    this.saving = setTimeout(
      () => void this.preferences.setUserPreference('soundscape_volume', String(volume)),
      SAVED_AFTER,
    )
  }

  private fadeTo(goal: 0 | 1) {
    // The closing phase of an exercise calls fadeOut on every tick; starting over each time would
    // keep the sound from ever fading.
    if (goal === this.goal) return
    this.goal = goal
    const start = Date.now()
    this.stopFading()
    this.stopFading = this.every(FADE_STEP, () => {
      // Taken from the clock, so late steps do not lengthen the fade: after 1500 ms done is 0.5,
      // and a volume of 0.2 sounds at 0.1.
      const done = Math.min(1, (Date.now() - start) / FADE)
      this.share = goal ? done : 1 - done
      this.player?.setVolume(this.volume * this.share)
      if (done === 1) this.stopFading()
    })
  }
}

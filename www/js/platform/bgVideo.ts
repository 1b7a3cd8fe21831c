import { reportCaught } from '../foundation/errors.ts'
import { setAudioSession } from './audioSession.ts'

/** The film behind the transparent pages. While it shows, the root element has the class `has-film`. */
export interface BackgroundPlayer {
  /** Where the system asks for less motion, only the film's first picture shows. */
  play(): void
  pause(): void
  /** Without a location the waves that came with the app. */
  setVideo(location?: string, blurMethod?: 'light'): void
  /** For players that draw a blurred layer of their own. Here the pages do that. */
  setBlurEnabled(isEnabled: boolean): void
  /** Lets the app's own sounds go on in the background and under a locked screen, until they are released. */
  playAudioInBackground(): void
  releaseAudio(): void
  /** In seconds; 0 when there is nothing to play. */
  getVideoDuration(): Promise<number>
  isBlurAvailable(): Promise<boolean>
}

const WAVES = new URL('../../film/waves.mp4', import.meta.url).href

let chosen: string | undefined
let film: HTMLVideoElement | undefined

export const bgVideo: BackgroundPlayer = {
  play() {
    // Rejected when it is paused before it could begin, and where the phone saves its battery.
    if (!isStill())
      getFilm()
        .play()
        .catch(() => {})
  },
  pause: () => film?.pause(),
  setVideo(location) {
    if (location === chosen) return
    const wasPlaying = film && !film.paused
    chosen = location
    if (film) load(film)
    if (wasPlaying) bgVideo.play()
  },
  setBlurEnabled() {},
  playAudioInBackground: () => setAudioSession('playback'),
  releaseAudio: () => setAudioSession('auto'),
  async getVideoDuration() {
    // The first picture of the waves is the landscape, which is there already.
    if (!globalThis.document || (isStill() && !chosen)) return 0
    const film = getFilm()
    if (!film.readyState && !film.error) {
      await new Promise((resolve) => {
        film.addEventListener('loadedmetadata', resolve, { once: true })
        film.addEventListener('error', resolve, { once: true })
      })
    }
    return film.duration || 0
  },
  isBlurAvailable: () => Promise.resolve(globalThis.CSS?.supports('backdrop-filter', 'blur(1px)') ?? false),
}

const isStill = () => matchMedia('(prefers-reduced-motion: reduce)').matches

/** Made on first use: the first screen is there before it. */
function getFilm() {
  if (film) return film
  film = document.createElement('video')
  film.className = 'film'
  film.ariaHidden = 'true'
  film.tabIndex = -1
  film.loop = film.muted = film.defaultMuted = film.playsInline = film.disableRemotePlayback = true
  film.preload = 'auto'
  film.onloadeddata = () => show(true)
  film.onerror = () => {
    show(false)
    reportCaught(film?.error, 'The film behind the pages cannot be played')
  }
  load(film)
  document.body.prepend(film)
  return film
}

function load(film: HTMLVideoElement) {
  show(false)
  film.src = chosen ?? WAVES
}

function show(isShown: boolean) {
  const { classList } = document.documentElement
  classList.toggle('has-film', isShown)
  classList.toggle('has-waves', isShown && !chosen)
}

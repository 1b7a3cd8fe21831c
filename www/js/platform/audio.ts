import { reportCaught } from '../foundation/errors.ts'

/** "none": there is nothing to play, or it cannot be played. "running" comes once the duration is known. */
export type PlayerStatus = 'none' | 'starting' | 'running' | 'paused' | 'stopped'

/** Plays one sound, whatever screen shows, until it is released. */
export interface AudioPlayer {
  /** Goes on under a locked screen. More than one loop means: until it is paused. */
  play(options?: { playAudioWhenScreenIsLocked?: boolean; numberOfLoops?: number }): void
  pause(): void
  /** The next time it begins anew. */
  stop(): void
  release(): void
  seekTo(milliseconds: number): void
  /** From 0 to 1. Under iOS, only sounds that repeat can be quieter than the phone's own volume. */
  setVolume(volume: number): void
  /** In seconds. */
  getCurrentPosition(): number
  /** In seconds; below 0 until it is known. */
  getDuration(): number
}

export interface Audio {
  /** A player for a file of the app or an address; none where there is no sound. */
  open(source: string, onStatus?: (status: PlayerStatus) => void): AudioPlayer | undefined
}

export const audio: Audio = {
  open: (source, onStatus) => (globalThis.Audio ? open(new Audio(source), onStatus) : undefined),
}

function open(element: HTMLAudioElement, onStatus?: (status: PlayerStatus) => void): AudioPlayer {
  let status: PlayerStatus = 'none'
  let volume = 1
  let amplifier: GainNode | undefined

  function tell(next: PlayerStatus) {
    if (next === status) return
    status = next
    onStatus?.(next)
  }
  function applyVolume() {
    element.volume = volume
    if (element.loop && element.volume !== volume) amplifier ??= amplify(element)
    if (amplifier) amplifier.gain.value = volume
  }

  element.preload = 'auto'
  element.onplaying = () => tell('running')
  element.onended = () => tell('stopped')
  element.onerror = () => {
    if (!element.hasAttribute('src')) return
    reportCaught(element.error, 'A sound cannot be played')
    tell('none')
  }
  // Also when the phone pauses it: for a call, or when the headset is pulled out.
  element.onpause = () => {
    if (!element.ended && status !== 'stopped') tell('paused')
  }

  return {
    play({ numberOfLoops = 1 } = {}) {
      element.loop = numberOfLoops > 1
      applyVolume()
      tell('starting')
      // Rejected when it is paused before it could begin; other failures also raise the error event.
      element.play().catch(() => {})
    },
    pause: () => element.pause(),
    stop() {
      tell('stopped')
      element.pause()
      element.currentTime = 0
    },
    release() {
      onStatus = undefined
      element.pause()
      element.removeAttribute('src')
      element.load()
    },
    seekTo: (milliseconds) => void (element.currentTime = milliseconds / 1000),
    setVolume(next) {
      volume = next
      applyVolume()
    },
    getCurrentPosition: () => element.currentTime,
    getDuration: () => (Number.isFinite(element.duration) ? element.duration : -1),
  }
}

let context: AudioContext | undefined

/**
 * iOS ignores the volume of an element, so its sound takes a way on which the volume counts. There it may fall
 * silent under a locked screen, hence only the sounds in the background go that way, never a voice.
 */
function amplify(element: HTMLAudioElement) {
  const { audioSession } = navigator as { audioSession?: { type: string } }
  // Otherwise the switch that silences the phone would silence these sounds too.
  if (audioSession) audioSession.type = 'playback'
  context ??= openContext()
  const amplifier = context.createGain()
  context.createMediaElementSource(element).connect(amplifier).connect(context.destination)
  return amplifier
}

function openContext() {
  const context = new AudioContext()
  const resume = () => void context.resume()
  resume()
  document.addEventListener('visibilitychange', resume)
  return context
}

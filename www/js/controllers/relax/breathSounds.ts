import { markRaw } from 'vue'
import { MediaService } from '../../clientservices/media/mediaService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import type { AudioPlayer, PlayerStatus, PlayOptions } from '../../platform/audio.ts'

const AIR_VOLUME = 0.15
/** The shortest cycle that each pair of files is for, in seconds. */
const CYCLES = [25, 20, 15, 10, 5]
const AIR: PlayOptions = { playAudioWhenScreenIsLocked: true, isBackground: true }
const WORDS: PlayOptions = { playAudioWhenScreenIsLocked: true }

type Open = (onStatus: (status: PlayerStatus) => void) => Promise<AudioPlayer | undefined>

/** What is heard with each breath: air that streams in and out, and words that do good. */
export class BreathSounds extends Controller {
  private readonly onPaused: () => void
  private inhale?: AudioPlayer
  private exhale?: AudioPlayer
  private words?: AudioPlayer
  /** What has begun and not ended: after a pause it goes on where it was. */
  private readonly sounding = markRaw(new Map<AudioPlayer, PlayOptions>())

  /** `onPaused` is also called when the phone pauses a sound. */
  constructor(onPaused: () => void) {
    super()
    this.onPaused = onPaused
  }

  async loadAir(cycleLength: number) {
    const length = CYCLES.find((shortest) => cycleLength >= shortest) ?? 5
    const load = (name: string) =>
      this.open(async (onStatus) =>
        service(MediaService).loadMedia(`img/breathing-sounds/${name}-${length}.mp3`, onStatus),
      )
    this.inhale = await load('Inhale')
    this.exhale = await load('Exhale')
    this.inhale?.setVolume(AIR_VOLUME)
    this.exhale?.setVolume(AIR_VOLUME)
  }

  /** Those that arrive late are heard from the next breath on. */
  async loadWords(open: Open) {
    this.words = await this.open(open)
  }

  breatheIn(wordsVolume: number) {
    this.begin(this.inhale, AIR)
    this.words?.setVolume(wordsVolume)
    this.begin(this.words, WORDS)
  }

  breatheOut() {
    this.begin(this.exhale, AIR)
  }

  pause() {
    for (const player of this.sounding.keys()) player.pause()
  }

  goOn() {
    for (const [player, options] of this.sounding) player.play(options)
  }

  private begin(player: AudioPlayer | undefined, options: PlayOptions) {
    if (!player) return
    player.stop()
    player.play(options)
    this.sounding.set(player, options)
  }

  private async open(open: Open) {
    const player = await open((status) => {
      if (status === 'paused') this.onPaused()
      if (status === 'stopped' || status === 'none') this.sounding.delete(player!)
    })
    if (!player) return undefined
    this.onEnd(() => player.release())
    return markRaw(player)
  }
}

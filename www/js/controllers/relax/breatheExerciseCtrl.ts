import { MediaService } from '../../clientservices/media/mediaService.ts'
import { affirmationSource } from '../../clientservices/relax/affirmations.ts'
import { breathAt } from '../../clientservices/relax/breathing.ts'
import { AudioService } from '../../clientservices/thoughts/audioService.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import type { PlayerStatus } from '../../platform/audio.ts'
import { t } from '../../texts.ts'
import { BreathSounds } from './breathSounds.ts'
import { ExercisePlayerCtrl, type PlayerTiming } from './exercisePlayerCtrl.ts'

/** Leads the member's breath for a number of even cycles, with words to each if there are any. */
export class BreatheExerciseCtrl extends ExercisePlayerCtrl {
  private readonly words = affirmationSource(
    this.state.params.src,
    service(AudioService).activeSources.breathe,
  )
  private readonly sounds = this.part(BreathSounds, () => this.pausedByPhone())
  protected readonly timing: PlayerTiming = { startsAfter: 2000, fadesAfter: 1000, closesAfter: 4000 }
  protected override readonly finishEvent = 'finishBreatheExercise'
  readonly title = t(this.words ? 'RELAX_ACTIVITY_VISUALIZATION' : 'RELAX_ACTIVITY_DEEP_BREATHING')
  /** What is spoken with every breath, for who cannot hear it. The app does not know the member's own words. */
  readonly sentence = this.words && 'sentence' in this.words ? this.words.sentence : undefined
  readonly cycles = atLeastOne(this.state.params.cycles) ?? 8
  /** In seconds. */
  readonly cycleLength = atLeastOne(this.state.params.cycleLength) ?? 10
  /** The one that runs, from 1 on. */
  cycle = 0
  inhale = false

  constructor(state: ScreenState) {
    super(state, 'Ocean')
    // The option says whether they are off.
    if (state.params.breathingSounds === 'false') void this.sounds.loadAir(this.cycleLength)
    if (this.words) void this.loadWords(this.words)
  }

  getExerciseHeader() {
    if (this.paused) return t('PAUSED')
    if (!this.started) return `${t('GET_READY')}...`
    if (this.finished) return t('FINISHED')
    return t(this.inhale ? 'INHALE' : 'EXHALE')
  }

  getExerciseTitle() {
    const { cycle, cycles } = this
    if (cycle > cycles) return t('RELAX_ACTIVITY_COMPLETE')
    return t('RELAX_ACTIVITY_CYCLE_X_OF_Y', { X: Math.max(1, cycle), Y: cycles })
  }

  /** How far the lungs are to be filled at this very moment, from 0 to 1. It opens once more as the screen closes. */
  getFilled() {
    return this.started ? this.breath.filled : 0
  }

  override pause() {
    super.pause()
    this.analytics.eventTrack(this.paused ? 'pauseBreatheExercise' : 'playBreatheExercise', {
      category: 'relax',
    })
    if (this.paused) return
    // Who goes on before the start is ready.
    if (!this.started) this.timing.startsAfter = 0
    if (this.phase === 'lasting') this.playOn()
  }

  protected playOn() {
    this.sounds.goOn()
  }

  protected hold() {
    this.sounds.pause()
  }

  protected follow() {
    if (this.phase === 'playing' && this.breath.cycle > this.cycles) this.endRun()
    if (!this.isBreathing) return
    const { cycle, inhale } = this.breath
    if (cycle === this.cycle && inhale === this.inhale) return
    this.cycle = cycle
    this.inhale = inhale
    // The words become a little louder each time.
    if (inhale) this.sounds.breatheIn(Math.min(1, 0.5 + (0.5 * cycle) / this.cycles))
    else this.sounds.breatheOut()
  }

  protected override endRun() {
    this.recordOnce()
    void this.preferences.setUserPreference('completed_relax', 'true')
    super.endRun()
  }

  protected override followBackground(status: PlayerStatus) {
    if (status === 'paused') this.pausedByPhone()
  }

  protected completed() {
    return {
      activity: this.words ? 'COMPLETED_POSITIVE_VISUALIZATION' : 'COMPLETED_BREATHING',
      seconds: this.running.milliseconds / 1000,
    }
  }

  private get isBreathing() {
    return this.phase === 'playing' || this.phase === 'lasting'
  }

  private get breath() {
    return breathAt(this.running.milliseconds / 1000, this.cycleLength)
  }

  private loadWords(words: NonNullable<typeof this.words>) {
    const media = service(MediaService)
    return this.sounds.loadWords(async (onStatus) =>
      'packaged' in words
        ? media.loadMedia(words.packaged, onStatus)
        : media.loadRecording(words.recording, onStatus),
    )
  }
}

/** From an address. */
function atLeastOne(text: unknown) {
  const number = Number(text)
  return number >= 1 && number < Infinity ? number : undefined
}

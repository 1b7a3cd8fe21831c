import { markRaw } from 'vue'
import { PreferencesService } from '../../clientservices/account/preferencesService.ts'
import { DoneService } from '../../clientservices/activities/doneService.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { HealthKitService } from '../../clientservices/habits/healthKitService.ts'
import { healthKitModal } from '../../clientservices/habits/modals.ts'
import { AudioCardService } from '../../clientservices/media/audioCardService.ts'
import { RelaxService } from '../../clientservices/relax/relaxService.ts'
import { BackOverrideService } from '../../clientservices/shell/backOverrideService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import type { PlayerStatus } from '../../platform/audio.ts'
import { bgVideo } from '../../platform/bgVideo.ts'
import { keepAwake } from '../../platform/keepAwake.ts'
import { t } from '../../texts.ts'
import { BackgroundAudio } from './backgroundAudio.ts'
import { Stopwatch } from './stopwatch.ts'

const TICK = 100
const BACKGROUND_STARTS_AFTER = 2000
const CONTROLS_REST_AFTER = 5000
/** Without a tick for so long, the phone has let the app sleep. */
const ASLEEP = 5000

/** In milliseconds, since the screen has opened and since the exercise has ended. */
export interface PlayerTiming {
  startsAfter: number
  fadesAfter: number
  closesAfter: number
}

/**
 * The run of an exercise, from the first quiet moment to the way back: pauses, the sound behind it, the card of
 * the lock screen, the question before leaving, and what follows from a completed exercise.
 */
export abstract class ExercisePlayerCtrl extends ScreenCtrl {
  protected readonly preferences = service(PreferencesService)
  protected readonly analytics = service(AnalyticsService)
  protected readonly environment = service(Environment)
  protected readonly relax = service(RelaxService)
  private readonly accessibility = service(AccessibilityService)
  private readonly card = service(AudioCardService)

  /** "lasting": the sound goes on until the member has had enough. */
  phase: 'countdown' | 'playing' | 'closing' | 'lasting' | 'over' = 'countdown'
  paused = false
  areControlsResting = false
  readonly background?: BackgroundAudio
  /** Since the phase has begun, and since the exercise has: without the pauses. */
  private readonly phaseWatch = markRaw(new Stopwatch())
  protected readonly running = markRaw(new Stopwatch())
  private lastTick = Date.now()
  private readonly stopAsking = this.whileShown(() => this.askBeforeLeaving())
  private stayAwake = () => {}

  protected abstract readonly timing: PlayerTiming
  abstract readonly title: string
  protected readonly finishEvent: string = 'finishRelaxExercise'
  private isRecorded = false
  /** Begins what is played, or goes on with it. */
  protected abstract playOn(): void
  protected abstract hold(): void
  /** Called ten times a second, also before the start. */
  protected abstract follow(): void
  /** What the member has completed, and for how many seconds. */
  protected abstract completed(): { activity?: string; seconds: number }

  constructor(state: ScreenState, defaultSound = 'none') {
    super(state)
    bgVideo.playAudioInBackground()
    this.onEnd(() => bgVideo.releaseAudio())
    this.onEnd(keepAwake.hold())
    this.onEnd(() => this.card.destroyNotificationCard())

    const sound = String(state.params.bgAudioSource || defaultSound)
    if (sound !== 'none') {
      this.background = this.part(BackgroundAudio, sound, (status: PlayerStatus) =>
        this.followBackground(status),
      )
    }
    this.phaseWatch.run()
    this.every(TICK, () => this.tick())
  }

  get started() {
    return this.phase !== 'countdown'
  }

  get finished() {
    return this.phase !== 'countdown' && this.phase !== 'playing'
  }

  /** Once it has ended, only to go on: the phone may have paused the sound. */
  get canToggle() {
    return !this.finished || this.paused
  }

  /** Screen readers move a slider step by step. */
  get volumeStep() {
    return this.accessibility.usingScreenReader ? 0.1 : 0.01
  }

  /** Also for the lock screen: pauses, or goes on. */
  pause() {
    if (this.phase === 'over') return
    this.paused = !this.paused
    this.card.updateCardControl(!this.paused)
    this.wakeControls()
    if (this.paused) {
      this.phaseWatch.pause()
      this.running.pause()
      this.background?.pause()
      this.hold()
    } else {
      this.phaseWatch.run()
      if (this.started) this.running.run()
      if (this.background?.isStarted) this.background.play()
      if (this.phase === 'playing') this.playOn()
    }
  }

  /** A touch brings them back for a while. With a screen reader they always stay. */
  wakeControls() {
    this.areControlsResting = false
    this.stayAwake()
    this.stayAwake = this.later(CONTROLS_REST_AFTER, () => {
      this.areControlsResting =
        this.phase === 'playing' && !this.paused && !this.accessibility.usingScreenReader
    })
  }

  /** Leads back to where the exercise was opened. */
  async finishExercise() {
    if (this.phase === 'over') return
    this.phase = 'over'
    const { seconds } = this.completed()
    const isPhone = this.environment.isIos() && !this.environment.isIPad()
    if (isPhone && !this.preferences.getUserPreference('integrate_with_healthkit'))
      await healthKitModal().catch(() => {})
    this.recordOnce()
    void service(HealthKitService).saveMindfulMinutes(seconds)
    if (!this.hasEnded) this.leave()
  }

  /** Not before the end of the run, and at the latest when the screen closes. */
  protected recordOnce() {
    if (this.isRecorded) return
    this.isRecorded = true
    const { activity } = this.completed()
    this.analytics.eventTrack(this.finishEvent, { category: 'relax' })
    service(SkillsService).unsetSuggestedActivityId()
    if (activity) this.record(activity)
  }

  /** Once per run: what follows is a soft ending, or the sound alone. */
  protected endRun() {
    if (this.phase !== 'playing') return
    this.stopAsking()
    this.onBackButton(BACK_PRIORITY.tools, () => void this.finishExercise())
    const staysOn = this.state.params.meditationMode === 'true'
    this.phase = staysOn ? 'lasting' : 'closing'
    this.phaseWatch.restart()
    // The member may fall asleep over the sound, and the phone end the app.
    if (staysOn) this.recordOnce()
    if (!staysOn && Date.now() - this.lastTick > ASLEEP) void this.finishExercise()
  }

  /** The phone has stopped the sound: for a call, or because the headset is gone. */
  protected pausedByPhone() {
    if (!this.paused && this.phase !== 'over') this.pause()
  }

  protected followBackground(status: PlayerStatus): void
  protected followBackground() {}

  private tick() {
    if (!this.paused && this.phase !== 'over') this.goOn(this.phaseWatch.milliseconds)
    this.lastTick = Date.now()
  }

  private goOn(passed: number) {
    const { startsAfter, fadesAfter, closesAfter } = this.timing
    if (this.phase === 'countdown') {
      const begins = Math.min(BACKGROUND_STARTS_AFTER, startsAfter)
      if (passed >= begins && !this.background?.isStarted) this.background?.fadeIn()
      if (passed >= startsAfter) this.startExercise()
    }
    if (this.phase === 'closing') {
      if (passed >= fadesAfter) this.background?.fadeOut()
      if (passed >= closesAfter) void this.finishExercise()
    }
    this.follow()
  }

  private startExercise() {
    this.phase = 'playing'
    this.phaseWatch.restart()
    this.running.restart()
    this.card.setupNotificationCard(
      this.title,
      () => this.pause(),
      () => !this.paused,
    )
    this.playOn()
    this.wakeControls()
  }

  private askBeforeLeaving() {
    let pausedByQuestion = false
    return service(BackOverrideService).addBackButtonOverride({
      message: t('EXIT_ACTIVITY_CONFIRM'),
      asked: () => {
        pausedByQuestion = !this.paused
        if (pausedByQuestion) this.pause()
      },
      cancelled: () => {
        if (pausedByQuestion) this.pause()
      },
    })
  }

  private record(activity: string) {
    const { recommendationId, activitySource: source } = this.relax.origin
    service(DoneService).done({ activity, recommendationId, source })
  }

  private leave() {
    const navigation = service(NavigationService)
    if (this.relax.hasConfigBackState()) this.relax.goToConfigBackState()
    else if (!navigation.backToState('app.relax', 0, true)) void navigation.navigate('app.relax')
  }
}

import CustomizingHollbrin from '../../../views/onboarding/customizingHollbrin.vue'
import { MultiFactorAuthService } from '../../clientservices/account/multiFactorAuthService.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { Downloads } from '../../clientservices/media/downloads.ts'
import { signOut } from '../../clientservices/memberSession/signOut.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { reportCaught } from '../../foundation/errors.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { reminders } from '../../platform/reminders.ts'
import { OnboardingAnswersCtrl } from './onboardingAnswersCtrl.ts'

const LAST_STEP = 10
/** The steps that ask something, and how analytics knows them. The others are a few words that pass by. */
const QUESTIONS: Partial<Record<number, string>> = {
  2: 'onboarding-theme',
  4: 'onboarding-goal',
  6: 'onboarding-notification',
  8: 'onboarding-therapist',
  9: 'onboarding-contact',
}
/** Time for two short sentences, one after the other. */
const SLIDE_PASSES_AFTER = 6500
const CUSTOMIZING_SHOWS_FOR = 3500
/** A film on a slow network arrives while the member is already on Home. */
const LONGEST_DOWNLOAD = 6000

/** From the first breath to Home: five questions, and an account for the answers. */
export class OnboardingCtrl extends OnboardingAnswersCtrl {
  private readonly multiFactorAuth = service(MultiFactorAuthService)
  private readonly accessibility = service(AccessibilityService)

  readonly totalSteps = Object.keys(QUESTIONS).length
  readonly isDev = this.environment.isDevelopment()
  introStep = 1
  slidePaused = false
  private holdSlide = () => {}
  private isFinishing = false

  constructor(state: ScreenState) {
    super(state)
    this.analytics.pageTrack('onboarding-background')
    this.onNowOrLater('event:userContextInitialized', ({ creatingAccount }) => {
      if (!creatingAccount) void this.finishLastTime()
    })
    this.onBackButton(
      BACK_PRIORITY.tools,
      () => this.showStep(this.previousQuestion!),
      () => this.previousQuestion !== undefined,
    )
  }

  override entered() {
    // The app was closed on the way from here to Home.
    if (this.account.isLoggedIn() && this.preferences.hasCompletedOnboarding() && !this.isFinishing)
      return void this.router.go('app.home', {}, { replace: true })
    // The way back leads to no screen from before.
    this.router.clearHistory()
    // With the answers of the last time.
    if (this.isFinishing) return
    void this.remindOnAndroid()
    this.startSlide()
  }

  get isUsingScreenReader() {
    return this.accessibility.usingScreenReader
  }

  /** Counted from 1; nothing between two questions. */
  get questionNumber() {
    return this.introStep in QUESTIONS ? this.questionsUntil(this.introStep).length : undefined
  }

  get answeredQuestions() {
    return this.questionsUntil(this.introStep - 1).length
  }

  get isAnswered() {
    const { background_video, notification_timing, working_with_professional } = this.onboardingOptions
    switch (this.introStep) {
      case 2:
        return !!background_video
      case 4:
        return this.userGoals.length > 0
      case 6:
        return !!notification_timing
      case 8:
        return working_with_professional !== null
      case 9:
        return !!this.contact.state && this.phoneNumberIsValid
      default:
        return true
    }
  }

  advanceStep() {
    if (this.introStep === 4) this.trackAnswer('onboardingGoalsSet', this.userGoals.join())
    if (this.introStep === 9) this.signIn.setOnboardingPhoneNumber(this.phoneNumber)
    if (this.introStep < LAST_STEP) return this.showStep(this.introStep + 1)
    // Whoever comes back from the sign-up finds the button that leads on.
    this.slidePaused = true
    return this.finishOnboardingOptions()
  }

  pauseSlide() {
    this.slidePaused = true
  }

  /** Signed in, the start screen would only lead here again. */
  cancel() {
    if (this.account.isLoggedIn()) void signOut('account')
    else void this.router.go('app.login', {}, { direction: 'back' })
  }

  async finishOnboardingOptions() {
    if (!this.account.isLoggedIn()) return this.showLoginSignup('signup')
    this.overlays.loading.show()
    await this.saveOnboardingGoals()
    this.overlays.loading.hide()
  }

  async saveOnboardingGoals() {
    this.isFinishing = true
    await Promise.all([
      this.onboarding.save(this.answers),
      Promise.race([this.setVideo(), new Promise((resolve) => setTimeout(resolve, LONGEST_DOWNLOAD))]),
    ])
    if (!this.hasEnded) await this.completeOnboarding()
  }

  /** For developers. */
  skipOnboarding() {
    this.userGoals = ['mood']
    this.setTheme(this.featuredVideos[0]!)
    Object.assign(this.onboardingOptions, {
      notification_timing: 'after7',
      working_with_professional: 'PREFER_NOT_TO_SAY',
    })
    this.showStep(LAST_STEP)
    void this.advanceStep()
  }

  protected signedUp() {
    return this.saveOnboardingGoals()
  }

  /** The app ended just when there was an account: nobody answers twice. */
  private async finishLastTime() {
    if (!this.account.isLoggedIn() || this.isFinishing) return
    // Home has led here before it was known.
    if (this.preferences.hasCompletedOnboarding())
      return void this.router.go('app.home', {}, { replace: true })
    const answers = this.onboarding.kept()
    // On a slow network the first question has come meanwhile.
    const hasBegunAnew = this.introStep > 2 || !!this.bgVideo
    if (!answers || hasBegunAnew || this.hasEnded) return
    this.takeUp(answers)
    this.signIn.setOnboardingPhoneNumber(this.phoneNumber)
    this.showStep(LAST_STEP)
    await this.advanceStep()
  }

  /** Never rejects: without the film, the waves go on. */
  private async setVideo() {
    if (!this.bgVideo) return
    try {
      await service(Downloads).downloadBackgroundVideo(this.bgVideo.filename)
      await this.film.initializeBackgroundVideo()
    } catch (error) {
      reportCaught(error, 'The chosen background cannot be downloaded')
    }
  }

  /** From the start, but without a question: that would cover the first words. */
  private async remindOnAndroid() {
    if (this.environment.isAndroid() && (await reminders.areAllowed()))
      await this.notifications.setOnboardingReminders()
  }

  private async completeOnboarding() {
    void this.notifications.cancelOnboardingReminders()
    this.closePopup()
    this.overlays.loading.hide()
    plainStore.set('display_progress_activity_data', 'false')
    const page = await this.overlays.modal.open({
      modalId: 'CustomizingCompleteModal',
      template: CustomizingHollbrin,
      vm: this,
      hardwareBackButtonClose: false,
      ignoreStatusBar: true,
    })
    this.later(CUSTOMIZING_SHOWS_FOR, () => {
      const hasClosed = this.overlays.modal.close(page)
      // The window has no way out. Without a network, the next user context asks.
      if (this.environment.isOnline()) this.multiFactorAuth.promptForMFA()
      void hasClosed.then(() => this.router.go('app.home', {}, { replace: true }))
    })
  }

  private showStep(step: number) {
    this.introStep = step
    this.slidePaused = false
    const page = QUESTIONS[step]
    if (page) this.analytics.pageTrack(page)
    this.startSlide()
  }

  /** With a screen reader, the member goes on when it has finished. */
  private startSlide() {
    this.holdSlide()
    if (this.introStep in QUESTIONS) return
    this.holdSlide = this.later(SLIDE_PASSES_AFTER, () => {
      if (!this.slidePaused && !this.isUsingScreenReader) void this.advanceStep()
    })
  }

  private get previousQuestion() {
    return this.questionsUntil(this.introStep - 1).at(-1)
  }

  private questionsUntil(step: number) {
    return Object.keys(QUESTIONS)
      .map(Number)
      .filter((question) => question <= step)
  }
}

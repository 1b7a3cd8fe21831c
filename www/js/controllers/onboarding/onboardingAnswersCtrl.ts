import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { NUX_GOALS } from '../../clientservices/goals/nuxGoals.ts'
import type {
  GoalCode,
  NotificationTiming,
  OnboardingAnswers,
  WorksWithProfessional,
} from '../../clientservices/onboarding/answers.ts'
import type { BackgroundVideo } from '../../clientservices/media/backgroundVideo.ts'
import { BackgroundFilm } from '../../clientservices/media/backgroundFilm.ts'
import { service } from '../../foundation/reactive.ts'
import type { ScreenState } from '../../foundation/screenCtrl.ts'
import { formatDate, phoneZone } from '../../helpers/dates.ts'
import { atTime } from '../../helpers/filters.ts'
import { isValidPhoneNumber } from '../../helpers/phoneNumber.ts'
import { US_STATES } from '../../helpers/usStates.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { onPhone } from '../../platform/phone.ts'
import { t } from '../../texts.ts'
import { SignUpCtrl } from './signUpCtrl.ts'

const COUNTRY = 'United States'
const MOST_GOALS = 3

/** What a new member answers to the five questions, and what the app says about it. */
export abstract class OnboardingAnswersCtrl extends SignUpCtrl {
  protected readonly analytics = service(AnalyticsService)
  protected readonly film = service(BackgroundFilm)

  readonly featuredVideos = this.film.getBackgroundVideos().slice(0, 8)
  bgVideo?: BackgroundVideo
  readonly onboardingOptions: OnboardingAnswers['preferences'] = {
    background_video: null,
    notification_timing: null,
    working_with_professional: null,
    last_nux_state: 'completed',
  }
  /** A browser has no reminders. */
  readonly canRemind = onPhone
  userGoals: GoalCode[] = []
  /** The phone number as the field shows it, without its country code. */
  readonly contact = { country: COUNTRY, ...this.knownContact() }

  constructor(state: ScreenState) {
    super(state)
    this.onEnd(() => (this.film.previewedFilm = undefined))
  }

  setTheme(video: BackgroundVideo) {
    this.bgVideo = video
    this.film.previewedFilm = video.filename
    this.onboardingOptions.background_video = video.code
  }

  isActiveTheme(code: string) {
    return this.onboardingOptions.background_video === code
  }

  setGoal(code: GoalCode) {
    if (this.userGoals.includes(code)) this.userGoals = this.userGoals.filter((goal) => goal !== code)
    else if (this.canChooseGoal) this.userGoals.push(code)
  }

  get canChooseGoal() {
    return this.userGoals.length < MOST_GOALS
  }

  getCustomGoalsMessage() {
    const key = `NUX_INTRO_SUGGEST_GOALS_${(this.userGoals.length || 1) as 1 | 2 | 3}` as const
    return this.userGoals.reduce(
      (text, goal, index) => text.replace(`xxGOAL${index + 1}xx`, t(NUX_GOALS[goal]).toLowerCase()),
      t(key),
    )
  }

  setNotificationTiming(timing: NotificationTiming) {
    this.onboardingOptions.notification_timing = timing
    void this.handleNotificationRegistration()
  }

  async selectCustomNotificationTiming() {
    const time = await dateTimePicker.pick({ mode: 'time', value: this.customTime ?? new Date() })
    if (!time) return
    const parts = [time.getHours(), time.getMinutes()]
    this.setNotificationTiming(parts.map((part) => String(part).padStart(2, '0')).join(':'))
  }

  get customTimeText() {
    return this.customTime && formatDate(this.customTime, 'LT', phoneZone())
  }

  getCheckinTime() {
    if (!this.canRemind) return t('NUX_BROWSER_CHECKIN')
    const time = this.customTime
    if (!time)
      return t(
        this.onboardingOptions.notification_timing === 'after7' ? 'NUX_NIGHTLY_CHECKIN' : 'NUX_DAILY_CHECKIN',
      )
    const partOfDay = time.getHours() < 12 ? 'MORNING' : time.getHours() < 17 ? 'AFTERNOON' : 'EVENING'
    const shown = this.customTimeText!
    return `${t('NUX_TIME_CHECKIN', atTime(shown)).replace('XXXX', shown)} ${t(partOfDay)}.`
  }

  setTherapistValue(value: WorksWithProfessional) {
    this.onboardingOptions.working_with_professional = value
    this.trackAnswer('setTherapistValue', String(value))
  }

  get phoneNumber() {
    return `+1${this.contact.phoneNumber.replace(/\D/g, '')}`
  }

  get phoneNumberIsValid() {
    return isValidPhoneNumber(this.phoneNumber, 'US')
  }

  protected get answers(): OnboardingAnswers {
    const { country, state, phoneNumber } = this.contact
    return { goals: this.userGoals, country, state, phoneNumber, preferences: this.onboardingOptions }
  }

  /** Those that were kept when the app ended. */
  protected takeUp({ goals, state, phoneNumber, preferences }: OnboardingAnswers) {
    this.userGoals = goals
    Object.assign(this.contact, { state, phoneNumber })
    Object.assign(this.onboardingOptions, preferences)
    this.bgVideo = this.featuredVideos.find(({ code }) => this.isActiveTheme(code))
  }

  protected trackAnswer(name: string, label: string) {
    this.analytics.eventTrack(name, { category: 'onboarding', label })
  }

  /** Today at the time that the member has picked. */
  private get customTime() {
    const [hours, minutes] = this.onboardingOptions.notification_timing?.split(':').map(Number) ?? []
    return minutes === undefined ? undefined : new Date(new Date().setHours(hours!, minutes, 0, 0))
  }

  private async handleNotificationRegistration() {
    await this.pushes.registerNotifications()
    await this.notifications.setOnboardingReminders()
  }

  /** What a member who has signed in before told us then. */
  private knownContact(): { state?: string; phoneNumber: string } {
    const { location, phone } = this.account.getAccountUser().account ?? {}
    const isAtHome = location?.country === COUNTRY && !!location.state && location.state in US_STATES
    const number = phone?.replace(/^\+1/, '') ?? ''
    return {
      state: isAtHome ? location.state : undefined,
      // The field has room for no other country.
      phoneNumber: isValidPhoneNumber(`+1${number}`) ? number : '',
    }
  }
}

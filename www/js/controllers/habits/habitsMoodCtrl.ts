import { AccountService } from '../../clientservices/account/accountService.ts'
import { MOOD_HABIT_ID, type HabitDataEntry } from '../../clientservices/habits/habit.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { calendarDate, phoneZone } from '../../helpers/dates.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { t } from '../../texts.ts'
import { MoodRating, type MoodHost } from './moodRating.ts'
import { allowedMoodTime, earliestMoodTime } from './moodTime.ts'
import { timeIn } from './timeIn.ts'

/** Rates a mood on a screen of its own, for now or for one of the last days. */
export class HabitsMoodCtrl extends ScreenCtrl implements MoodHost {
  private readonly account = service(AccountService)
  private readonly navigation = service(NavigationService)
  private readonly overlays = service(OverlayService)
  /** Missing until the app knows the member's habits. */
  rating?: MoodRating

  constructor(state: ScreenState) {
    super(state)
    this.makeRating()
    this.onNowOrLater('event:userContextInitialized', () => this.makeRating())
    this.on('event:appResumed', () => this.rating?.keepItsTime())
    this.onBackButton(BACK_PRIORITY.override, () => this.cancel())
  }

  private makeRating() {
    const mood = service(HabitsService).getAccountHabitById(MOOD_HABIT_ID)
    if (this.rating || !mood) return
    this.rating = this.part(MoodRating, this, mood, { experiencedDate: timeIn(this.state.params.day) })
  }

  cancel() {
    if (this.rating) void this.rating.cancel()
    else this.closeMood()
  }

  closeMood(saved?: HabitDataEntry[]) {
    // A link has led the member elsewhere while the mood was on its way.
    if (this.hasEnded) return
    // Home answers a new mood, wherever the member came from.
    if (saved && this.state.name === 'app.home-Mood') void this.navigation.navigate('app.home')
    else this.navigation.goBack()
  }

  getMoodDate() {
    const time = this.rating?.experiencedDate
    return time ? calendarDate(time, phoneZone()) : t('RIGHT_NOW')
  }

  async setMoodDate() {
    const { rating, createdAt } = this
    if (!rating || rating.submittingData) return
    const now = new Date()
    const min = earliestMoodTime(createdAt, now)
    const value = rating.experiencedDate ?? now
    const picked = await dateTimePicker.pick({ mode: 'datetime', value, min, max: now })
    if (!picked) return
    const { time, warning } = allowedMoodTime(picked, createdAt, new Date())
    rating.experiencedDate = time
    if (warning) void this.overlays.showAlert(t(warning))
  }

  private get createdAt() {
    return this.account.getAccountUser().user?.createdAt ?? 0
  }
}

import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { meetsGoal, MOOD_HABIT_ID } from '../../clientservices/habits/habit.ts'
import { habitIcon } from '../../clientservices/habits/habitIcons.ts'
import { HabitRecorder } from '../../clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t } from '../../texts.ts'
import { HabitRating } from './habitRating.ts'
import { timeIn } from './timeIn.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    /** By habit and day. */
    [habit: `habit ${number} ${string}`]: { valueIndex?: number | undefined; habitNotes: string }
  }
}

/** Rates one habit for the day that the habits screen shows. */
export class HabitsTypeCtrl extends ScreenCtrl {
  private readonly drafts = service(Drafts)
  private readonly general = service(GeneralService)
  private readonly habits = service(HabitsService)
  private readonly habitTexts = service(HabitTexts)
  private readonly recorder = service(HabitRecorder)
  private readonly navigation = service(NavigationService)
  /** Missing for a habit that the member does not track. */
  rating?: HabitRating
  private draftPlace?: `habit ${number} ${string}`

  constructor(state: ScreenState) {
    super(state)
    this.makeRating()
    this.onNowOrLater('event:userContextInitialized', () => this.makeRating())
    this.onBackButton(BACK_PRIORITY.tools, () => this.goBack())
  }

  private makeRating() {
    const { habitId, experiencedDate: day } = this.state.params
    const habit = this.habits.getAccountHabitById(Number(habitId ?? MOOD_HABIT_ID))
    if (this.rating || !habit) return
    const experiencedDate = timeIn(day)
    this.rating = this.part(HabitRating, habit, { experiencedDate })
    this.followDraft(
      this.rating,
      `habit ${habit.id} ${this.general.getDayString(experiencedDate ?? new Date())}`,
    )
  }

  /** Goes on where the phone has ended the app. */
  private followDraft(rating: HabitRating, place: NonNullable<typeof this.draftPlace>) {
    this.draftPlace = place
    Object.assign(rating, this.drafts.get(place))
    this.watch(
      () => ({ valueIndex: rating.valueIndex, habitNotes: rating.habitNotes }),
      (draft) => this.drafts.keep(place, draft),
    )
  }

  get title() {
    return this.rating && this.habitTexts.getHabitName(this.rating.habit)
  }

  get icon() {
    return habitIcon(this.rating!.habit)
  }

  /** The member gives up what they have not saved. */
  goBack() {
    this.dropDraft()
    this.navigation.goBack()
  }

  private dropDraft() {
    if (this.draftPlace) this.drafts.drop(this.draftPlace)
  }

  async submitData() {
    const { rating } = this
    if (!rating || rating.submittingData) return
    const { habit, valueIndex } = rating
    rating.noDataError = valueIndex === undefined
    if (valueIndex === undefined) return

    const goalMet = meetsGoal(habit, valueIndex)
    rating.submittingData = true
    try {
      await this.save(rating, valueIndex, goalMet)
      if (goalMet) rating.track('reachedHabitGoal')
      this.dropDraft()
      if (!this.hasEnded) this.navigation.goBack()
    } catch (error) {
      tellFailure(error, t('HABIT_ENTRY_ERROR'))
      rating.submittingData = false
    }
  }

  private save(rating: HabitRating, valueIndex: number, goalMet: boolean): Promise<unknown> {
    const { habit, habitData, experiencedDate, habitNotes } = rating
    const content = [valueIndex, undefined, experiencedDate, habitNotes, goalMet] as const
    rating.track(habitData ? 'updateHabitData' : 'recordHabitData')
    if (habitData) return this.recorder.updateHabitData(habit, habitData, ...content)
    return this.recorder.recordHabitData(habit, ...content)
  }
}

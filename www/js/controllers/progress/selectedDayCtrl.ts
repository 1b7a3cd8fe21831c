import NotesPopup from '../../../views/progress/progress.habits.notes.vue'
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { PastActivity } from '../../clientservices/activities/activity.ts'
import type { DayAction } from '../../clientservices/activities/dayAction.ts'
import { SkillsService } from '../../clientservices/activities/skillsService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { FeelingsService } from '../../clientservices/habits/feelingsService.ts'
import { MOOD_HABIT_ID, type HabitDataEntry } from '../../clientservices/habits/habit.ts'
import { HabitDataService } from '../../clientservices/habits/habitDataService.ts'
import { habitIcon } from '../../clientservices/habits/habitIcons.ts'
import { HabitRecorder } from '../../clientservices/habits/habitRecorder.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { HabitTexts } from '../../clientservices/habits/habitTexts.ts'
import { moodPopup } from '../../clientservices/habits/modals.ts'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { dayString, startOfDay } from '../../clientservices/progress/chartDays.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { addDays, calendarDate, formatDate, phoneZone } from '../../helpers/dates.ts'
import { menu } from '../../overlays/menu.ts'
import { dateTimePicker } from '../../platform/dateTimePicker.ts'
import { keyOrText, t } from '../../texts.ts'
import { activityLook } from './activityLooks.ts'
import type { HistoryCtrl } from './historyCtrl.ts'
import type { MoodChartCtrl } from './moodChartCtrl.ts'

const LONGEST_TITLE = 60
const EDITABLE_DAYS = 6

/** What the member recorded and did on the day that the chart has selected. */
export class SelectedDayCtrl extends Controller {
  private readonly account = service(AccountService)
  private readonly habits = service(HabitsService)
  private readonly ratings = service(HabitDataService)
  private readonly habitTexts = service(HabitTexts)
  private readonly feelings = service(FeelingsService)
  private readonly recorder = service(HabitRecorder)
  private readonly overlays = service(OverlayService)
  private readonly paths = service(PathService)
  private readonly skills = service(SkillsService)
  private readonly history: HistoryCtrl
  private readonly chart: MoodChartCtrl
  /** The one that the popup with its details shows. */
  habitRating?: HabitDataEntry

  constructor(history: HistoryCtrl, chart: MoodChartCtrl) {
    super()
    this.history = history
    this.chart = chart
  }

  /** Newest first; nothing while it is not known what the day holds. */
  readonly activeDaysData = this.derived(() => {
    const date = dayString(this.chart.listedDay)
    const ratings = this.ratings.getHabitData()[date]
    const activities = this.history.activityHistory.flatMap((bucket) => bucket[date] ?? [])
    return ratings && this.skills.createActionsWithData(Object.values(ratings).flat(), activities)
  })

  isTodayActive() {
    return this.chart.listedDay === this.chart.today
  }

  getDayTitle() {
    return formatDate(dayString(this.chart.listedDay), 'DAY')
  }

  /** From 1 to 7; nothing for what is no mood. */
  getMood(item: DayAction) {
    return item.actionClass === 'mood' ? ratingOf(item)?.valueInt : undefined
  }

  getMoodOfRating(entry: HabitDataEntry) {
    return entry.habitId === MOOD_HABIT_ID ? entry.valueInt : undefined
  }

  getLook(item: DayAction) {
    const entry = ratingOf(item)
    const value = entry && this.habits.getHabitValueById(entry.habitValueId)
    const habit = value && this.habits.getAccountHabitById(value.habitId)
    return habit ? { icon: habitIcon(habit), tone: 'red' as const } : activityLook(item.actionClass)
  }

  getActionTitle({ actionTitle, data }: DayAction) {
    const full = titleOf(actionTitle, data, (id) => this.paths.getPathDayById(id)?.name)
    const letters = [...full]
    return letters.length > LONGEST_TITLE ? `${letters.slice(0, LONGEST_TITLE).join('')}...` : full
  }

  /** The value of a habit whose name is the title. */
  getActionSubTitle({ actionClass, data }: DayAction) {
    return actionClass === 'health' ? this.habitTexts.getHabitDisplayFromData(data as HabitDataEntry) : ''
  }

  getActionTimeDisplay({ actionTimestamp }: DayAction) {
    return calendarDate(actionTimestamp, phoneZone())
  }

  getFeelings(item: DayAction) {
    const ids = ratingOf(item)?.habitSubValueIds ?? []
    return ids.map((id) => this.getHabitSubValue(id))
  }

  getHabitSubValue(id: number) {
    return this.feelings.getHabitSubValue({}, id)
  }

  hasNotes(item: DayAction) {
    return (ratingOf(item)?.habitDataNotes?.notes ?? '').length > 1
  }

  /** Moods of today and the six days before. */
  canEditItem(item: DayAction) {
    const earliest = addDays(new Date(), -EDITABLE_DAYS).setHours(0, 0, 0, 0)
    return item.actionClass === 'mood' && +item.actionTimestamp >= earliest
  }

  canDeleteItem(item: DayAction) {
    return ratingOf(item) !== undefined
  }

  displayItemNotes(item: DayAction) {
    this.habitRating = ratingOf(item)
    if (this.habitRating) void this.overlays.popup.alert({ template: NotesPopup, vm: this })
  }

  getHabitNameFromHabitRating({ habitValueId }: HabitDataEntry) {
    const value = this.habits.getHabitValueById(habitValueId)
    const habit = value && this.habits.getAccountHabitById(value.habitId)
    return habit ? this.habitTexts.getHabitName(habit) : ''
  }

  getHabitRatingDisplay(entry: HabitDataEntry) {
    return this.habitTexts.getHabitDisplayFromData(entry)
  }

  getHabitRatingDateDisplay({ experiencedAt }: HabitDataEntry) {
    return calendarDate(experiencedAt, phoneZone())
  }

  showItemActions(item: DayAction) {
    const edit = { text: t('EDIT_LOWER'), icon: 'edit', run: () => this.editItemNotes(item) } as const
    this.overlays.actionSheet.show(
      menu([
        this.canEditItem(item) && edit,
        { text: t('DELETE'), icon: 'trash', isDeletion: true, run: () => this.deleteItem(item) },
      ]),
    )
  }

  async deleteItem(item: DayAction) {
    const rating = ratingOf(item)!
    if (rating.id !== undefined && !requireNetwork('THOUGHTS_REMOVE_OFFLINE_PROMPT')) return
    if (!(await this.overlays.confirmDeletion(t('DELETE_HABIT_RATING_PROMPT')))) return
    try {
      await this.recorder.deleteHabitData(rating)
      broadcast('event:moodRated', undefined)
    } catch (error) {
      // The network may have gone during the question.
      if (requireNetwork('THOUGHTS_REMOVE_OFFLINE_PROMPT')) tellFailure(error)
    }
  }

  editItemNotes(item: DayAction) {
    // Closed without a change, it is dismissed.
    moodPopup.open({ habitDataToEdit: ratingOf(item) }).catch(() => {})
  }

  async addMoodEntry() {
    const now = new Date()
    const noon = startOfDay(this.chart.listedDay)
    noon.setHours(12)
    const createdAt = this.account.getAccountUser().user?.createdAtStr
    const experiencedDate = await dateTimePicker.pick({
      mode: 'datetime',
      value: this.isTodayActive() ? now : noon,
      min: createdAt ? new Date(new Date(createdAt).setHours(0, 0, 0, 0)) : undefined,
      max: now,
    })
    if (experiencedDate) moodPopup.open({ experiencedDate }).catch(() => {})
  }
}

/** Of an activity: nothing. */
function ratingOf({ data }: DayAction) {
  return data && 'habitValueId' in data ? data : undefined
}

function titleOf(
  actionTitle: string | undefined,
  data: DayAction['data'],
  nameOfDay: (id: number) => string | undefined,
) {
  const { activityName = '', title, pathDayId } = (data ?? {}) as Partial<PastActivity>
  if (!actionTitle) return title || keyOrText(activityName)
  if (activityName === 'COMPLETED_COLLECTION') return t(activityName, { name: title ?? '' })
  if (activityName === 'COMPLETED_MODULE') return t(activityName, { name: title ?? '' })
  if (activityName === 'VIEWED_GROUP_SESSION')
    return t(activityName, { journeyName: title || (nameOfDay(pathDayId ?? 0) ?? '') })
  return keyOrText(actionTitle)
}

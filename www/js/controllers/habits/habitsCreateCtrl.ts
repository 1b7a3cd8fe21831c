import { nextTick, toRaw } from 'vue'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { meetsGoal, type HabitDraft } from '../../clientservices/habits/habit.ts'
import { HabitCatalogue } from '../../clientservices/habits/habitCatalogue.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import { ShellService } from '../../clientservices/shell/shellService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'
import { t, type TextKey } from '../../texts.ts'
import { flippedGoal, goalByTap, moveValue, removeValue } from './scale.ts'

const USED_NAME = 1068
const FEWEST_VALUES = 2

type Value = HabitDraft['habitValues'][number]

/** Makes a habit of the member's own, or changes one: its name, its scale and the day's goal. */
export class HabitsCreateCtrl extends ScreenCtrl {
  private readonly accessibility = service(AccessibilityService)
  private readonly habits = service(HabitsService)
  private readonly habitCatalogue = service(HabitCatalogue)
  readonly isEditing: boolean
  /** Nobody else sees it before it is saved. */
  habit: HabitDraft
  isBusy = false
  mode: 'write' | 'delete' | 'reorder' = 'write'
  error?: { field: 'name' | 'values'; text: string }
  private readonly keys = new WeakMap<Value, number>()
  private lastKey = 0

  constructor(state: ScreenState) {
    super(state)
    const { habitId, habitName } = state.params
    const edited = habitId ? this.habits.getAccountHabitById(Number(habitId)) : undefined
    this.isEditing = edited !== undefined
    this.habit = edited
      ? (JSON.parse(JSON.stringify(edited)) as HabitDraft)
      : {
          localId: crypto.randomUUID(),
          name: String(habitName ?? ''),
          goalOrdinal: 1,
          goalMinimized: false,
          habitValues: [{ valueString: '' }, { valueString: '' }],
        }
  }

  get usingScreenReader() {
    return this.accessibility.usingScreenReader
  }

  goBack() {
    service(ShellService).goBack()
  }

  /** New values have no id yet. */
  keyOf(value: Value) {
    const known = this.keys.get(toRaw(value)) ?? ++this.lastKey
    this.keys.set(toRaw(value), known)
    return known
  }

  switchMode(mode: 'delete' | 'reorder') {
    this.mode = this.mode === mode ? 'write' : mode
  }

  meetsGoal(index: number) {
    return meetsGoal(this.habit, index)
  }

  tapGoal(index: number) {
    this.habit.goalOrdinal = goalByTap(this.habit, this.habit.habitValues.length, index)
  }

  flipGoal() {
    if (this.mode === 'write') Object.assign(this.habit, flippedGoal(this.habit))
  }

  async addValue() {
    this.habit.habitValues.push({ valueString: '' })
    await this.focusValue(this.habit.habitValues.length - 1)
  }

  async removeValue(index: number) {
    removeValue(this.habit, index)
    await nextTick()
    document.querySelectorAll<HTMLElement>('#habit-values .remove')[Math.max(0, index - 1)]?.focus()
  }

  moveValue(from: number, to: number) {
    moveValue(this.habit, from, to)
  }

  async save() {
    const { habit } = this
    habit.name = habit.name.trim()
    for (const value of habit.habitValues) value.valueString = value.valueString.trim()
    const empty = habit.habitValues.findIndex(({ valueString }) => !valueString)
    if (!habit.name) return this.fail('name', 'CREATE_HABIT_ERROR_MISSING_NAME')
    if (habit.habitValues.length < FEWEST_VALUES)
      return this.fail('values', 'CREATE_HABIT_ERROR_NO_VALUES', 0)
    if (empty >= 0) return this.fail('values', 'CREATE_HABIT_ERROR_MISSING_VALUE', empty)
    if (this.isBusy) return
    this.isBusy = true
    this.error = undefined
    try {
      await (this.isEditing ? this.habitCatalogue.editHabit(habit) : this.habitCatalogue.createHabit(habit))
      if (!this.hasEnded) service(NavigationService).goBack()
    } catch (error) {
      tellFailure(error, t(this.errorKey(error)))
      this.isBusy = false
    }
  }

  /** What was wrong may have been mended. */
  edited() {
    this.error = undefined
  }

  private errorKey(error: unknown): TextKey {
    if (error instanceof HttpFailure && error.data?.code === USED_NAME) return 'HABITS_ERROR_UNIQUE_NAME'
    return this.isEditing ? 'HABITS_ERROR_EDITING_HABIT' : 'HABITS_ERROR_CREATING_HABIT'
  }

  private async fail(field: 'name' | 'values', key: TextKey, index = 0) {
    this.mode = 'write'
    this.error = { field, text: t(key) }
    if (field === 'values') return this.focusValue(index)
    await nextTick()
    document.getElementById('habit-name')?.focus()
  }

  private async focusValue(index: number) {
    await nextTick()
    document.querySelectorAll<HTMLElement>('#habit-values input')[index]?.focus()
  }
}

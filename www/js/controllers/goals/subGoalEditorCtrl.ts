import { KeyboardService } from '../../clientservices/core/keyboardService.ts'
import type { AccountGoal, SubGoal } from '../../clientservices/goals/goal.ts'
import { suggestionGroups, suggestionsWith } from '../../clientservices/goals/stepSuggestions.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import type { TextKey } from '../../texts.ts'
import { LONGEST_TITLE } from './goalTitle.ts'

/** What the member says of a step. */
export type StepDraft = Pick<SubGoal, 'title' | 'difficulty'>

const SHORTEST_TITLE = 2

/** A step while it is written: what to do, with suggestions, and how hard it will be. */
export abstract class SubGoalEditorCtrl<Data = never, Result = never> extends ModalCtrl<Data, Result> {
  readonly keyboard = service(KeyboardService)
  abstract readonly heading: TextKey
  title: string
  difficulty: number
  /** To choose from, where the step can lead to any of them. */
  readonly goals: readonly Pick<AccountGoal, 'title'>[] = []
  goalOptionOrdinal = 0
  protected isBusy = false
  private readonly given: StepDraft
  private readonly allSuggestions = suggestionGroups()
  private wantsSuggestions: boolean
  private hasTyped = false

  /** What was begun earlier stands in the place of what is given. */
  constructor(modalInstance: ModalInstance<Data, Result>, given: Partial<StepDraft> = {}, begun?: StepDraft) {
    super(modalInstance)
    const { title = '', difficulty = 0 } = given
    // Nobody has said yet how hard a step of the care team is.
    this.given = { title, difficulty: Math.max(0, difficulty) }
    this.title = begun?.title ?? title
    this.difficulty = begun?.difficulty ?? this.given.difficulty
    this.wantsSuggestions = !this.title
  }

  abstract done(): void | Promise<void>

  readonly isTooLong = this.derived(() => this.title.length > LONGEST_TITLE)
  readonly hasTitle = this.derived(() => this.title.length >= SHORTEST_TITLE && !this.isTooLong)
  readonly suggestions = this.derived(() =>
    this.wantsSuggestions ? suggestionsWith(this.isTooLong ? '' : this.title, this.allSuggestions) : [],
  )

  get error(): TextKey | undefined {
    if (this.isTooLong) return 'CHALLENGE_STEP_TITLE_MAX_LENGTH_ERROR'
    return this.hasTyped && !this.title ? 'CHALLENGE_STEP_TITLE_REQUIRED_ERROR' : undefined
  }

  get canBeDone() {
    const { given, title, difficulty, isBusy } = this
    const hasChanged = title !== given.title || difficulty !== given.difficulty
    return this.hasTitle && difficulty > 0 && hasChanged && !isBusy
  }

  type(title: string) {
    this.title = title
    this.hasTyped = true
    this.wantsSuggestions = true
  }

  pick(suggestion: string) {
    this.title = suggestion
    this.wantsSuggestions = false
  }

  dismiss() {
    this.modalInstance.dismiss()
  }
}

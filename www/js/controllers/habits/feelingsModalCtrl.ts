import { AnalyticsService } from '../../clientservices/core/analyticsService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { feelingFamilies, isReadyMade, searchFeelings } from '../../clientservices/habits/feelingLists.ts'
import { FeelingsService } from '../../clientservices/habits/feelingsService.ts'
import type { HabitSubValue } from '../../clientservices/habits/habit.ts'
import { ModalCtrl } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { t, type TextKey } from '../../texts.ts'

/** Chooses the feelings of a mood. It works on the given list: each choice counts at once. */
export class FeelingsModalCtrl extends ModalCtrl<HabitSubValue[]> {
  private readonly analytics = service(AnalyticsService)
  private readonly feelings = service(FeelingsService)
  readonly selected = this.modalInstance.data
  searched = ''
  error?: TextKey
  /** Feelings on their way to the server. */
  activeFeelingSaves = 0
  /** The titles of the open families. */
  private opened = new Set<string>()
  private readonly families = this.derived(() => feelingFamilies(this.feelings.getRecentFeelings()))

  readonly groups = this.derived(() => {
    const { searched, families, opened } = this
    return (searched ? searchFeelings(families, searched) : families).map(({ title, feelings }) => ({
      title,
      isOpen: opened.has(title),
      feelings: feelings.filter((feeling) => !this.isSelected(feeling)),
    }))
  })

  /** What was searched can become a feeling, unless it is one of the member's. */
  get isNewFeeling() {
    const word = this.searched.toLowerCase()
    const isRecent = this.feelings
      .getRecentFeelings()
      .some((recent) => recent.valueString.toLowerCase() === word)
    return word !== '' && !isRecent
  }

  /** Opens the families that hold something. */
  search(text: string) {
    this.searched = text
    this.error = undefined
    this.opened = new Set(text ? this.groups.map(({ title }) => title) : [])
  }

  toggle(title: string) {
    if (!this.opened.delete(title)) this.opened.add(title)
  }

  async choose(feeling: string) {
    const text = feeling.trim()
    this.error = this.problemOf(text)
    if (this.error) return
    const recent = this.feelings.getRecentFeelings().find(({ valueString }) => valueString === text)
    if (recent) return this.add(recent)
    this.activeFeelingSaves++
    const { searched } = this
    try {
      this.add(await this.feelings.saveCustomFeeling(text), searched)
    } catch (error) {
      tellFailure(error, t('SAVE_CUSTOM_FEELING_ERROR'))
    }
    this.activeFeelingSaves--
  }

  remove({ id, valueString }: HabitSubValue) {
    const index = this.selected.findIndex((feeling) => feeling.id === id)
    this.selected.splice(index, 1)
    const label = isReadyMade(valueString) ? valueString : undefined
    this.analytics.eventTrack('removeHabitSubValue', { category: 'habits', label })
  }

  close() {
    this.modalInstance.close()
  }

  private problemOf(text: string): TextKey | undefined {
    if (!text) return 'CUSTOM_FEELING_LENGTH_ERROR'
    return this.isSelected(text) ? 'CUSTOM_FELING_EXISTING_ERROR' : undefined
  }

  private isSelected(text: string) {
    return this.selected.some(({ valueString }) => valueString === text)
  }

  /** Ends the search that has found it, and not what the member has begun to type since. */
  private add(feeling: HabitSubValue, searched = this.searched) {
    if (this.selected.some(({ id }) => id === feeling.id)) return
    this.selected.push(feeling)
    if (this.searched === searched) this.searched = ''
    this.feelings.updateMoodHabitSubValues([feeling])
  }
}

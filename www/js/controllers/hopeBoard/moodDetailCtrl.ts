import type { HabitDataEntry } from '../../clientservices/habits/habit.ts'
import { FeelingsService } from '../../clientservices/habits/feelingsService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { calendarDate, formatDate, phoneZone } from '../../helpers/dates.ts'
import { moodOf, moodWord } from './moods.ts'

export interface MoodDay {
  date: Date
  entries: readonly HabitDataEntry[]
}

/** One day of a post with moods: how it was, what was felt, and what was noted. */
export class MoodDetailCtrl extends ModalCtrl<MoodDay> {
  private readonly feelings = service(FeelingsService)
  readonly modalMoodEntries = this.modalInstance.data.entries

  constructor(instance: ModalInstance<MoodDay>) {
    super(instance)
    void this.fetchFeelings()
  }

  getMoodDetailDate() {
    return formatDate(this.modalInstance.data.date, 'DAY', phoneZone())
  }

  getMood(entry: HabitDataEntry) {
    return moodOf(entry)
  }

  getMoodRatingDisplay(entry: HabitDataEntry) {
    return moodWord(entry)
  }

  getMoodRatingDateDisplay({ experiencedAtStr = '' }: HabitDataEntry) {
    return calendarDate(new Date(experiencedAtStr), phoneZone())
  }

  getHabitSubValue(id: number) {
    return this.feelings.getHabitSubValue([], id)
  }

  getNotes({ habitDataNotes }: HabitDataEntry) {
    const { notes = '' } = habitDataNotes ?? {}
    return notes.length > 1 ? notes : undefined
  }

  closeMoodDetailModal() {
    this.modalInstance.close()
  }

  /** Their names stand there once they have come. */
  private async fetchFeelings() {
    const ids = new Set(this.modalMoodEntries.flatMap(({ habitSubValueIds = [] }) => habitSubValueIds))
    const unknown = [...ids].filter((id) => !this.feelings.getHabitSubValueName(0, id))
    if (unknown.length === 0) return
    try {
      await this.feelings.getHabitSubValues(unknown)
    } catch (error) {
      reportUnlessHttp(error, 'The names of feelings cannot be fetched')
    }
  }
}

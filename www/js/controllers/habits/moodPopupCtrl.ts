import { MOOD_HABIT_ID, type HabitDataEntry } from '../../clientservices/habits/habit.ts'
import { HabitsService } from '../../clientservices/habits/habitsService.ts'
import type { MoodPopupData } from '../../clientservices/habits/modals.ts'
import { BACK_PRIORITY } from '../../foundation/backButton.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { calendarDate, phoneZone } from '../../helpers/dates.ts'
import { MoodRating, type MoodHost } from './moodRating.ts'

/** Adds or changes a mood of a day that the Me screen shows. */
export class MoodPopupCtrl extends ModalCtrl<MoodPopupData, HabitDataEntry[]> implements MoodHost {
  readonly rating: MoodRating

  constructor(instance: ModalInstance<MoodPopupData, HabitDataEntry[]>) {
    super(instance)
    const mood = service(HabitsService).getAccountHabitById(MOOD_HABIT_ID)!
    this.rating = this.part(MoodRating, this, mood, instance.data)
    this.onBackButton(BACK_PRIORITY.modalPopup, () => void this.rating.cancel())
  }

  /** Which moment is rated: mostly not the present one. */
  getMoodDate() {
    const { experiencedDate, habitData } = this.rating
    return calendarDate(experiencedDate ?? habitData?.experiencedAt ?? Date.now(), phoneZone())
  }

  closeMood(saved?: HabitDataEntry[]) {
    if (saved) this.modalInstance.close(saved)
    else this.modalInstance.dismiss()
  }

  updateEditedValue() {
    this.modalInstance.data.updateEditedValue?.()
  }
}

import { service } from '../../foundation/reactive.ts'
import { createModal } from '../../overlays/createModal.ts'
import type { HabitDataEntry } from './habit.ts'
import { HealthKitService } from './healthKitService.ts'

const load = () => import('../../controllers/habits/modals.ts')

/** A time for a new mood, or the entry to change. */
export interface MoodPopupData {
  experiencedDate?: Date
  habitDataToEdit?: HabitDataEntry
  /** The entry has new values, or after a failure its old ones. */
  updateEditedValue?: () => void
}

/** Answers the new entries that the server has; none of an edit, or while they wait for the network. */
export const moodPopup = createModal({
  modalId: 'HabitsMoodModal',
  ignoreStatusBar: true,
  hardwareBackButtonClose: false,
  load: async () => (await load()).mood,
})

/** Chooses feelings: works on the list that it is given. */
export const feelingsModal = createModal({
  modalId: 'CustomFeelingModal',
  load: async () => (await load()).feelings,
})

const healthKit = createModal({
  modalId: 'HealthKitModal',
  ignoreStatusBar: true,
  load: async () => (await load()).healthKit,
})

/**
 * Asks the member to share health data with the app, and remembers that they do. Fulfilled when that is settled, at
 * once where there is none; answers whether they do.
 */
export async function healthKitModal() {
  if ((await service(HealthKitService).checkHealthKitAuth()) === 'missing') return false
  return healthKit.open().then(
    () => true,
    () => false,
  )
}

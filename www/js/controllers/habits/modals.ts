import Feelings from '../../../views/habits/habits.customFeeling.popup.vue'
import HealthKit from '../../../views/habits/habits.healthkitModal.vue'
import Mood from '../../../views/habits/habits.mood.popup.vue'
import { modal } from '../../overlays/modal.ts'
import { FeelingsModalCtrl } from './feelingsModalCtrl.ts'
import { HealthKitModalCtrl } from './healthKitModalCtrl.ts'
import { MoodPopupCtrl } from './moodPopupCtrl.ts'

export const feelings = modal(Feelings, FeelingsModalCtrl)
export const mood = modal(Mood, MoodPopupCtrl)
export const healthKit = modal(HealthKit, HealthKitModalCtrl)

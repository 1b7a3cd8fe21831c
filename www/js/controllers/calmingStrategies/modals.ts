import ActivityComplete from '../../../views/calmingStrategies/reminder-activity-complete.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { CalmingReminderActivityCompleteCtrl } from './calmingReminderActivityCompleteCtrl.ts'

export const activityComplete = modal(ActivityComplete, CalmingReminderActivityCompleteCtrl)

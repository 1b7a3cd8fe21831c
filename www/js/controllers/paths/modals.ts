import DayCompleteModal from '../../../views/paths/day.complete.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { DayCompleteModalCtrl } from './dayCompleteModalCtrl.ts'

export const pathDayComplete = modal(DayCompleteModal, DayCompleteModalCtrl)

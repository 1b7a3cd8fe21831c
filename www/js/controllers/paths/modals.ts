import DayCompleteModal from '../../../views/paths/day.complete.modal.vue'
import InfocardDefaultModal from '../../../views/paths/infocard/infocard-default.modal.vue'
import InfocardModal from '../../../views/paths/infocard/infocard.modal.vue'
import LessonModal from '../../../views/paths/lesson.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { ActivityInfoCardModalCtrl } from './activityInfoCardModalCtrl.ts'
import { AudioActivityModalCtrl } from './audioActivityModalCtrl.ts'
import { DayCompleteModalCtrl } from './dayCompleteModalCtrl.ts'
import { DefaultInfoCardModalCtrl } from './defaultInfoCardModalCtrl.ts'
import { AnxietySmartGoalDefineActivityModalCtrl } from './defineSmartGoalCtrl.ts'
import { LessonModalCtrl } from './lessonModalCtrl.ts'
import { AnxietySmartGoalReflectActivityModalCtrl } from './reflectSmartGoalCtrl.ts'

export const pathDayComplete = modal(DayCompleteModal, DayCompleteModalCtrl)
export const defaultInfoCards = modal(InfocardDefaultModal, DefaultInfoCardModalCtrl)
export const activityInfoCards = modal(InfocardModal, ActivityInfoCardModalCtrl)
export const audioActivity = modal(InfocardModal, AudioActivityModalCtrl)
export const lesson = modal(LessonModal, LessonModalCtrl)
export const defineSmartGoal = modal(InfocardModal, AnxietySmartGoalDefineActivityModalCtrl)
export const reflectSmartGoal = modal(InfocardModal, AnxietySmartGoalReflectActivityModalCtrl)

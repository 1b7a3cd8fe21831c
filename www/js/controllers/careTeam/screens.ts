import Careteam from '../../../views/careTeam/careteam.vue'
import CoachSelfScheduleDetails from '../../../views/careTeam/coach-self-schedule.details.vue'
import CoachSelfScheduleIntro from '../../../views/careTeam/coach-self-schedule.intro.vue'
import Documents from '../../../views/careTeam/documents.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CareteamCtrl } from './careteamCtrl.ts'
import { CoachSelfScheduleDetailsCtrl, CoachSelfScheduleIntroCtrl } from './coachSelfScheduleCtrl.ts'
import { DocumentsCtrl } from './documentsCtrl.ts'

export const screens = {
  'app.careteam': screen(Careteam, CareteamCtrl),
  'app.careteam-tab': screen(Careteam, CareteamCtrl),
  'app.documents': screen(Documents, DocumentsCtrl),
  'app.coach-self-schedule.intro': screen(CoachSelfScheduleIntro, CoachSelfScheduleIntroCtrl),
  'app.coach-self-schedule.details': screen(CoachSelfScheduleDetails, CoachSelfScheduleDetailsCtrl),
} satisfies Screens

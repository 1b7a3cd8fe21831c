import Careteam from '../../../views/careTeam/careteam.vue'
import Documents from '../../../views/careTeam/documents.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CareteamCtrl } from './careteamCtrl.ts'
import { DocumentsCtrl } from './documentsCtrl.ts'

export const screens = {
  'app.careteam': screen(Careteam, CareteamCtrl),
  'app.careteam-tab': screen(Careteam, CareteamCtrl),
  'app.documents': screen(Documents, DocumentsCtrl),
} satisfies Screens

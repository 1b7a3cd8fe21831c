import Infocard from '../../../views/paths/infocard/infocard.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { InfoCardCtrl } from './infoCardCtrl.ts'

export const screens = {
  'app.infocard': screen(Infocard, InfoCardCtrl),
} satisfies Screens

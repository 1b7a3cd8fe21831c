import Resources from '../../../views/account/resources.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { ResourcesCtrl } from './resourcesCtrl.ts'

const resources = screen(Resources, ResourcesCtrl)

export const screens: Screens = {
  'app.resources': resources,
  'app.resources-home': resources,
}

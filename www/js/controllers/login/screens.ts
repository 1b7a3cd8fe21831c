import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import Login from '../../../views/login.vue'
import { LoginCtrl } from './loginCtrl.ts'

export const screens: Screens = {
  'app.login': screen(Login, LoginCtrl),
}

import Login from '../../../views/login/login.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { LoginCtrl } from './loginCtrl.ts'

export const screens: Screens = {
  'app.login': screen(Login, LoginCtrl),
}

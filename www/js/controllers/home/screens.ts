/*
 * Ties the state 'app.home' to Home's view and to its controller.
 */
import Home from '../../../views/home/home.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { HomeCtrl } from './homeCtrl.ts'

export const screens: Screens = {
  'app.home': screen(Home, HomeCtrl),
}

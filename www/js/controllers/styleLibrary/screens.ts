/*
 * Ties the app.style-library state to its view and controller, with the entry checked against
 * Screens.
 */
import StyleLibrary from '../../../views/styleLibrary/styleLibrary.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { StyleLibraryCtrl } from './styleLibraryCtrl.ts'

export const screens = {
  'app.style-library': screen(StyleLibrary, StyleLibraryCtrl),
} satisfies Screens

import TherapyUpgradeHome from '../../../views/therapy/upgrade/therapy.upgrade.home.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { TherapyUpgradeHomeCtrl } from './therapyUpgradeHomeCtrl.ts'

export const screens = {
  'app.therapy.upgrade.home': screen(TherapyUpgradeHome, TherapyUpgradeHomeCtrl),
} satisfies Screens

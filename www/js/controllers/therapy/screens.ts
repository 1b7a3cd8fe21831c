import Assess from '../../../views/therapy/upgrade/therapy.upgrade.assess.vue'
import AssessPoll from '../../../views/therapy/upgrade/therapy.upgrade.assess.poll.vue'
import AssessResource from '../../../views/therapy/upgrade/therapy.upgrade.assess.resource.vue'
import UpgradeHome from '../../../views/therapy/upgrade/therapy.upgrade.home.vue'
import Insurance from '../../../views/therapy/upgrade/therapy.upgrade.insurance.vue'
import LocationSelect from '../../../views/therapy/upgrade/therapy.upgrade.locationSelect.vue'
import Preferences from '../../../views/therapy/upgrade/therapy.upgrade.preferences.vue'
import Therapists from '../../../views/therapy/upgrade/therapy.upgrade.therapists.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { TherapyAssessCtrl } from './therapyAssessCtrl.ts'
import { TherapyAssessResourceCtrl } from './therapyAssessResourceCtrl.ts'
import { TherapyUpgradeHomeCtrl } from './therapyUpgradeHomeCtrl.ts'
import { TherapyUpgradeInsuranceCtrl } from './therapyUpgradeInsuranceCtrl.ts'
import { TherapyUpgradeLocationSelectCtrl } from './therapyUpgradeLocationSelectCtrl.ts'
import { TherapyUpgradePreferencesCtrl } from './therapyUpgradePreferencesCtrl.ts'
import { TherapyUpgradeTherapistsCtrl } from './therapyUpgradeTherapistsCtrl.ts'

/** The steps to a therapist. */
export const screens = {
  'app.therapy.upgrade.home': screen(UpgradeHome, TherapyUpgradeHomeCtrl),
  'app.therapy.upgrade.therapyAssess': screen(Assess, TherapyAssessCtrl),
  'app.therapy.upgrade.therapyAssess.poll': screen(AssessPoll, TherapyAssessCtrl),
  'app.therapy.upgrade.therapyAssess.asessResource': screen(AssessResource, TherapyAssessResourceCtrl),
  'app.therapy.upgrade.locationSelect': screen(LocationSelect, TherapyUpgradeLocationSelectCtrl),
  'app.therapy.upgrade.insurance': screen(Insurance, TherapyUpgradeInsuranceCtrl),
  'app.therapy.upgrade.preferences': screen(Preferences, TherapyUpgradePreferencesCtrl),
  'app.therapy.upgrade.therapists': screen(Therapists, TherapyUpgradeTherapistsCtrl),
} satisfies Screens

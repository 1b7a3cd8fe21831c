import SupporterName from '../../../views/circleSupport/supporter-name.vue'
import SupporterRoles from '../../../views/circleSupport/supporter-roles.vue'
import Supporters from '../../../views/circleSupport/supporters.vue'
import WizardIntro from '../../../views/circleSupport/wizard-intro.vue'
import type { Screens } from '../../app.routes.ts'
import { screen } from '../../router/screen.ts'
import { CircleSupportSupporterEditCtrl } from './circleSupportSupporterEditCtrl.ts'
import { CircleSupportSupporterEditNameCtrl } from './circleSupportSupporterEditNameCtrl.ts'
import { CircleSupportSupporterNameCtrl } from './circleSupportSupporterNameCtrl.ts'
import { CircleSupportSupporterRolesCtrl } from './circleSupportSupporterRolesCtrl.ts'
import { CircleSupportSupportersCtrl } from './circleSupportSupportersCtrl.ts'
import { CircleSupportWizardCtrl } from './circleSupportWizardCtrl.ts'
import { CircleSupportWizardSupporterNamesCtrl } from './circleSupportWizardSupporterNamesCtrl.ts'
import { CircleSupportWizardSupporterRolesCtrl } from './circleSupportWizardSupporterRolesCtrl.ts'

export const screens = {
  'app.circle-support': screen(Supporters, CircleSupportSupportersCtrl),
  'app.supporter-name': screen(SupporterName, CircleSupportSupporterNameCtrl),
  'app.supporter-roles': screen(SupporterRoles, CircleSupportSupporterRolesCtrl),
  'app.supporter-edit': screen(SupporterRoles, CircleSupportSupporterEditCtrl),
  'app.supporter-edit-name': screen(SupporterName, CircleSupportSupporterEditNameCtrl),
  'app.circle-support-wizard': screen(WizardIntro, CircleSupportWizardCtrl),
  'app.wizard-supporter-names': screen(SupporterName, CircleSupportWizardSupporterNamesCtrl),
  'app.wizard-supporter-roles': screen(SupporterRoles, CircleSupportWizardSupporterRolesCtrl),
} satisfies Screens

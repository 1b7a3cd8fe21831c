import AcceptTerms from '../../../views/shell/acceptTerms.vue'
import ActivityIntro from '../../../views/shell/activityIntro.popup.vue'
import SystemAlert from '../../../views/shell/system-alert.modal.vue'
import UpdateVersionAlert from '../../../views/shell/update-version-alert.modal.vue'
import { modal } from '../../overlays/modal.ts'
import { AcceptTermsModalCtrl } from './acceptTermsModalCtrl.ts'
import { ActivityIntroCtrl } from './activityIntroCtrl.ts'
import { SystemAlertModalCtrl } from './systemAlertModalCtrl.ts'
import { UpdateVersionModalCtrl } from './updateVersionModalCtrl.ts'

export const systemAlert = modal(SystemAlert, SystemAlertModalCtrl)
export const updateVersion = modal(UpdateVersionAlert, UpdateVersionModalCtrl)
export const acceptTerms = modal(AcceptTerms, AcceptTermsModalCtrl)
export const activityIntro = modal(ActivityIntro, ActivityIntroCtrl)

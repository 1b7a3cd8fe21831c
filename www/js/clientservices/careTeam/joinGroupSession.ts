import { service } from '../../foundation/reactive.ts'
import { messaging } from '../../platform/messaging.ts'
import { t } from '../../texts.ts'
import { SocialGates } from '../community/socialGates.ts'
import { Environment } from '../core/environmentService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Appointment } from './careTeam.ts'

/** Others are there, too: it takes a confirmed e-mail address. */
export async function joinGroupSession({ id }: Appointment) {
  if (!service(Environment).isOnline()) {
    const text = `${t('NO_INTERNET_CONNECTION')} ${t('GROUP_SESSION_OFFLINE_ERROR')}`
    return service(OverlayService).showAlert(text)
  }
  if (!(await service(SocialGates).hasValidEmail())) return
  // Its messages would open over the session, whose screen switches it on again.
  messaging.client?.stop()
  await service(NavigationService).navigate('app.group-session', { appointmentId: id })
}

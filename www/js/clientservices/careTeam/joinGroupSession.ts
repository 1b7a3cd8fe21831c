import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import { SocialGates } from '../community/socialGates.ts'
import { Environment } from '../core/environmentService.ts'
import { holdMessages } from '../sessions/outsideMessages.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Appointment } from './careTeam.ts'

export const groupSessionOfflineText = () =>
  `${t('NO_INTERNET_CONNECTION')} ${t('GROUP_SESSION_OFFLINE_ERROR')}`

/** Others are there, too: it takes a confirmed e-mail address. */
export async function joinGroupSession({ id }: Appointment) {
  if (!service(Environment).isOnline()) return service(OverlayService).showAlert(groupSessionOfflineText())
  if (!(await service(SocialGates).hasValidEmail())) return
  holdMessages()
  void service(NavigationService).navigate('app.group-session', { appointmentId: id })
}

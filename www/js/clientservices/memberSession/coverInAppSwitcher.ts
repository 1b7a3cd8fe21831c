import { watch } from 'vue'
import { service } from '../../foundation/reactive.ts'
import { privacyScreen } from '../../platform/privacyScreen.ts'
import { DeviceSecurityService } from './deviceSecurityService.ts'

/** What a member has put under lock shows nowhere else either. The others may take pictures of their screen. */
export function coverInAppSwitcher() {
  const security = service(DeviceSecurityService)
  const isGuarded = () => security.hasPasscode() || security.isProtected()
  watch(isGuarded, (isGuarded) => privacyScreen.set(isGuarded), { immediate: true })
}

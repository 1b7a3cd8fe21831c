import { Haptics as plugin, ImpactStyle, NotificationType } from '@capacitor/haptics'
import { onPhone } from './phone.ts'

/** What the hand feels. Browsers stay still. */
export interface Haptics {
  /** A control has taken a new place. */
  tap(): void
  /** Something is done. */
  success(): void
}

export const haptics: Haptics = {
  tap() {
    if (onPhone) void plugin.impact({ style: ImpactStyle.Light })
  },
  success() {
    if (onPhone) void plugin.notification({ type: NotificationType.Success })
  },
}

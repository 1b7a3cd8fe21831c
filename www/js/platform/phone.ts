import { Capacitor } from '@capacitor/core'

/**
 * Every file of this folder exports one facility of the phone or browser: a plain object behind a short
 * interface in the app's own words. Where the facility is missing it answers so; it does not throw.
 *
 * Callers use the object directly, and a test puts its own members in place:
 *
 *     Object.assign(network, { connectionType: async () => 'none' })
 */
export const onPhone = Capacitor.isNativePlatform()

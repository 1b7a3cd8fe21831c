import { LocalNotifications as plugin, type PermissionStatus } from '@capacitor/local-notifications'

let question: Promise<PermissionStatus> | undefined

/**
 * Whether pushes and reminders may show. Asks the member once: Android pauses the app for every request, also for
 * one that it refuses by itself.
 */
export async function mayNotify() {
  const { display } = await plugin.checkPermissions()
  if (display !== 'prompt') return display === 'granted'
  // The system asks one question at a time, and refuses a second.
  question ??= plugin.requestPermissions().finally(() => (question = undefined))
  return (await question).display === 'granted'
}

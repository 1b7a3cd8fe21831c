import { Service } from '../../foundation/reactive.ts'

/** Local reminders and pushes. */
export class NotificationService extends Service {
  /** For a reminder whose tap has launched the app. */
  handleAppStartedFromReminder() {}

  /** For reminders that are tapped from now on. */
  attachReminderActivatedListener() {}

  cancelOnboardingReminders() {}

  /** Asks for permission where the phone wants it, then tells the server where pushes go. */
  registerNotifications() {}
}

import type { Reminder } from '../../platform/reminders.ts'

export type { Reminder }

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The member has tapped a reminder. */
    'event:reminderActivated': { type?: string; notification: Reminder }
  }
}

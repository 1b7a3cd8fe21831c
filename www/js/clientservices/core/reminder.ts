/** A notification that the phone raises by itself. */
export interface Reminder {
  /** Each kind has an id or a range of its own. */
  id: number
  title?: string
  text: string
  /** Every day at this time, or once. */
  trigger: { every: { hour: number; minute: number } } | { at: Date }
  data?: { type: string }
}

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The member has tapped a reminder. */
    'event:reminderActivated': { type?: string; notification: Reminder }
  }
}

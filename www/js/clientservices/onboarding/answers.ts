import type { NUX_GOALS } from '../goals/nuxGoals.ts'

export type GoalCode = keyof typeof NUX_GOALS

/** A moment of the day that the member leaves to the app, or a time such as "21:30". */
export type NotificationTiming = 'random' | 'after7' | (string & {})

export type WorksWithProfessional = boolean | 'PREFER_NOT_TO_SAY' | 'is_clinician'

export interface OnboardingAnswers {
  /** In the order chosen. */
  goals: GoalCode[]
  country: string
  /** The two letters of the US state. */
  state?: string
  /** As the field holds it. It is offered when the member enrols for codes by SMS, and not saved. */
  phoneNumber: string
  /** What is null or false is not saved. */
  preferences: {
    background_video: string | null
    notification_timing: NotificationTiming | null
    working_with_professional: WorksWithProfessional | null
    last_nux_state: 'completed'
  }
}

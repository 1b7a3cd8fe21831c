import { Service } from '../../foundation/reactive.ts'
import type { Appointment } from '../account/careTeam.ts'
import { notAvailable } from '../core/notAvailable.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** A push offers the group sessions of a journey's day. */
    'event:showGroupSessionSignupModal': { journeyModuleId: number; journeyModuleName: string }
  }
}

/** A day of a journey with recordings of group sessions. */
export interface GroupSessionModule {
  id: number
  name: string
  pathId: number
  pathName?: string
}

export class GroupSessionService extends Service {
  /** Answers the session that the member has signed up for. Rejects when they have not. */
  readonly signupModal = { open: notAvailable as (offer: Appointment) => Promise<Appointment> }

  getPublishedModules(): Promise<GroupSessionModule[]> {
    return notAvailable()
  }
}

import { Service } from '../../foundation/reactive.ts'
import type { Appointment } from '../account/careTeam.ts'
import { notBuiltYet } from '../core/notBuiltYet.ts'

/** A day of a journey with recordings of group sessions. */
export interface GroupSessionModule {
  id: number
  name: string
  pathId: number
  pathName?: string
}

export class GroupSessionService extends Service {
  /** Answers the session that the member has signed up for. Rejects when they have not. */
  readonly signupModal = { open: (_offer: Appointment): Promise<Appointment> => notBuiltYet() }

  getPublishedModules(): Promise<GroupSessionModule[]> {
    return notBuiltYet()
  }
}

import { Service, service } from '../../foundation/reactive.ts'
import type { Appointment } from '../careTeam/careTeam.ts'
import { AuthHttp } from '../core/authHttp.ts'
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
  private readonly authHttp = service(AuthHttp)

  /** Answers the session that the member has signed up for. Rejects when they have not. */
  readonly signupModal = { open: notAvailable as (offer: Appointment) => Promise<Appointment> }

  getPublishedModules(): Promise<GroupSessionModule[]> {
    return notAvailable()
  }

  getAvailableGroupSessions(pathDayId: number) {
    return this.authHttp.get<Appointment[]>('/account/groupSession', { params: { pathDayId } })
  }

  /** Error code 1025: the session is full. */
  claimGroupSession(id: number) {
    return this.authHttp.post(`/account/groupSession/${id}`)
  }

  unenrollFromGroupSession(appointmentId: number) {
    return this.authHttp.delete(`/account/groupSession/${appointmentId}`)
  }
}

import { service, Service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'

/** The sessions that an organisation offers new members. */
export interface DefaultProgramType {
  /** In minutes, as all lengths here. */
  duration: number
  internalDuration: number
  programTypeId: number
  programTypeDetailId: number
}

/** What the member has been given there. */
export interface UserCarePath {
  id: number
  duration: number
  internalTime: number
  programType: { id: number }
  /** By the keys of `getUpperCaseLocale`. */
  appointmentType: { displayName: Record<string, string>; description?: Record<string, string> }
}

/** Which sessions an organisation offers, and how long they are. */
export class ProgramTypeConfigurationService extends Service {
  private readonly authHttp = service(AuthHttp)

  getDefaultOrgProgramType(orgId: number, isCoach = false) {
    const params = { productType: isCoach ? 'COACHING' : 'THERAPY' }
    return this.authHttp.get<DefaultProgramType | undefined>(`/organizations/${orgId}/default-program`, {
      params,
    })
  }

  getUserProgramTypeByOrg(orgId: number) {
    return this.authHttp.get<UserCarePath | undefined>(`/organizations/${orgId}/user-program-type`)
  }
}

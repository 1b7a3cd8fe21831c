import { service, Service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'
import type { RequestConfig } from '../core/http.ts'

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

  getDefaultOrgProgramType(orgId: number | undefined, isCoach = false) {
    const params = { productType: isCoach ? 'COACHING' : 'THERAPY' }
    return this.find<DefaultProgramType>(orgId, 'default-program', { params })
  }

  getUserProgramTypeByOrg(orgId: number | undefined) {
    return this.find<UserCarePath>(orgId, 'user-program-type')
  }

  /** Whoever works for no organisation has none. */
  private async find<Program>(orgId: number | undefined, name: string, config?: RequestConfig) {
    if (orgId === undefined) return undefined
    return (await this.authHttp.get<Program | undefined>(`/organizations/${orgId}/${name}`, config)).data
  }
}

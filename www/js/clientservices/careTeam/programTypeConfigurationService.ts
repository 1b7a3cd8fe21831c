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
  appointmentType: { displayName: Record<string, string>; description: Record<string, string> }
}

export class ProgramTypeConfigurationService extends Service {
  private readonly authHttp = service(AuthHttp)

  getDefaultOrgProgramType(organizationId: number, isCoach: boolean) {
    const params = { productType: isCoach ? 'COACHING' : 'THERAPY' }
    return this.get<DefaultProgramType>(organizationId, 'default-program', params)
  }

  getUserProgramTypeByOrg(organizationId: number) {
    return this.get<UserCarePath>(organizationId, 'user-program-type')
  }

  private get<T>(organizationId: number, what: string, params?: Record<string, string>) {
    return this.authHttp.get<T | undefined>(`/organizations/${organizationId}/${what}`, { params })
  }
}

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

/** Which sessions an organisation offers, and how long they are. Most of it is for practitioners. */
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

  /** The type names what is configured, such as `program-type`. */
  createConfigurationType(type: string, record: object) {
    return this.authHttp.post(`/practitioner/${type}`, record)
  }

  updateConfigurationType(type: string, record: object) {
    return this.authHttp.put(`/practitioner/${type}`, record)
  }

  getConfigurationTypes(type: string, { page }: { page?: number } = {}) {
    return this.authHttp.get(`/practitioner/${type}`, { params: { currentPage: page } })
  }

  deleteConfigurationType(type: string, id: number) {
    return this.authHttp.delete(`/practitioner/${type}/${id}`)
  }

  getConfigurationTypeById(type: string, id: number) {
    return this.authHttp.get(`/practitioner/${type}/${id}`)
  }

  reorderProgramTypes(type: string, inOrder: object[]) {
    return this.authHttp.put(`/practitioner/${type}/reorder`, inOrder)
  }

  getDefaultAppointmentSchedulingType() {
    return this.authHttp.get('/practitioner/program-type/default')
  }

  getProgramTypeDetailsByCarePath(carePathId: number) {
    return this.authHttp.get(`/practitioner/program-types/care-paths/${carePathId}/details`)
  }

  saveProgramTypeDetailsForClient(clientId: number, detailId: number) {
    return this.authHttp.post(`/practitioner/clients/${clientId}/program-types/details/${detailId}`)
  }

  removeProgramTypeDetailsForClient(clientId: number) {
    return this.authHttp.delete(`/practitioner/clients/${clientId}/program-types/details/`)
  }
}

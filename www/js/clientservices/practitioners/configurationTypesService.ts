/*
 * Sends the requests by which an organisation manages configurable records, chiefly program types.
 * The first methods share one address scheme, `/practitioner/<type>`, with the type supplied by
 * the caller. The later ones use fixed addresses for program types and their details. Nothing is
 * kept here between calls: each method hands back what `AuthHttp` returns.
 */
import { service, Service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'

/** What an organisation configures for its practitioners: kinds of sessions, and who gets which. */
export class ConfigurationTypesService extends Service {
  private readonly authHttp = service(AuthHttp)

  /** The type names what is configured, such as `program-type`. */
  createConfigurationType(type: string, record: object) {
    return this.authHttp.post(`/practitioner/${type}`, record)
  }

  updateConfigurationType(type: string, record: object) {
    // The address has no id, so the record itself must carry it, as in `{ id: 5, name: 'First
    // talk' }`.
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
    // The array is the whole body, with its elements in the order the caller gives them.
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

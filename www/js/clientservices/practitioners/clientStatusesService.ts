/*
 * Manages the list of statuses that an organisation defines, and sets one of them on a client.
 * Changes to the definitions go to /organizations/statuses, while setting one goes to a path of
 * the client. Nothing is kept here, so lists must be fetched again after a change.
 */
import { service, Service } from '../../foundation/reactive.ts'
import { AuthHttp } from '../core/authHttp.ts'

/** What an organisation notes of where its clients stand, for practitioners. */
export class ClientStatusesService extends Service {
  private readonly authHttp = service(AuthHttp)

  getClientStatuses({ page }: { page?: number } = {}) {
    return this.authHttp.get('/organizations/statuses', { params: { currentPage: page } })
  }

  createClientStatus(status: object) {
    return this.authHttp.post('/organizations/statuses', status)
  }

  updateClientStatus(status: object) {
    return this.authHttp.put('/organizations/statuses', status)
  }

  getUsedStatusColors() {
    return this.authHttp.get('/organizations/statuses/colors')
  }

  setClientStatus(clientId: number, status: object) {
    return this.authHttp.post(`/practitioner/clients/${clientId}/status`, status)
  }

  removeClientStatus({ id }: { id: number }) {
    return this.authHttp.delete(`/organizations/statuses/${id}`)
  }

  reassignClientStatus({
    previousClientStatusId,
    statusId,
  }: {
    previousClientStatusId: number
    statusId: number
  }) {
    // The old status comes first: with 3 as the previous one and 5 as the new, the path ends in
    // /3/reassign/5.
    return this.authHttp.put(`/organizations/statuses/${previousClientStatusId}/reassign/${statusId}`)
  }
}

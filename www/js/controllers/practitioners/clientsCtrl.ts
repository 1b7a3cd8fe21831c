/*
 * Keeps a practitioner's client list and a type-ahead search over it. Both send requests that may
 * overlap, so each has its own counter, and a reply counts only if no later call has begun since.
 * A refresh empties the list first, then adds the mood charts and announces the clients with an
 * event.
 */
import type { PractitionerClient } from '../../clientservices/practitioners/client.ts'
import { ClientsService } from '../../clientservices/practitioners/clientsService.ts'
import { addMoodChartData } from '../../clientservices/practitioners/moodChart.ts'
import type { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:clientsLoaded': undefined
    'event:appointmentsUpdated': undefined
  }
}

const MIN_QUERY_LENGTH = 3

/** A practitioner's clients, and the search for one of them. */
export class ClientsCtrl extends Controller {
  private readonly service = service(ClientsService)
  private searches = 0
  private refreshes = 0

  clients: PractitionerClient[] = []
  hasFetchedClientsByClinicianId = false
  typeAheadClientsData: PractitionerClient[] = []
  typeAheadClientsError = ''
  typeAheadSelectedClient: PractitionerClient | null = null

  constructor() {
    super()
    // Appointments changed elsewhere reload the list of everybody, even if one clinician's clients
    // were showing.
    this.on('event:appointmentsUpdated', () => void this.refreshClients())
  }

  /**
   * Invited clients count too; an empty list gives false.
   */
  get hasActiveClients() {
    return this.clients.some(({ status }) => status !== 'DISCONNECTED')
  }

  /** Of one clinician, or of everybody whom the practitioner may see. */
  async refreshClients(callback?: () => void, clinicianId?: number) {
    const refresh = ++this.refreshes
    this.hasFetchedClientsByClinicianId = clinicianId !== undefined
    this.clients = []
    const options = clinicianId === undefined ? {} : { practitionerId: clinicianId }
    const clients = await this.service.getClients(options).catch(() => undefined)
    // A failed or overtaken refresh ends without the event and without the callback, so callers
    // must not count on being called back.
    if (!clients || refresh !== this.refreshes) return
    this.clients = addMoodChartData(clients)
    broadcast('event:clientsLoaded')
    callback?.()
  }

  /** Shows everybody again after a look at the clients of one clinician. */
  checkFetchedClientsByClinicianIdStatus() {
    if (this.hasFetchedClientsByClinicianId) void this.refreshClients()
  }

  async onTypeAheadChange(filter: string, practitionerId?: number) {
    // Counts before the length check, so that shortening the text also discards the reply to a
    // longer one still on its way.
    const search = ++this.searches
    const query = filter.trim()
    if (query.length < MIN_QUERY_LENGTH) {
      this.typeAheadClientsData = []
      return
    }
    const show = (clients: PractitionerClient[], error = '') => {
      if (search !== this.searches) return
      this.typeAheadClientsData = clients
      this.typeAheadClientsError = error
    }
    // A failure shows as no hits together with the key of the error, or its message if there is no
    // key.
    await this.service
      .getClientsByClinician({ clinicianId: practitionerId, query })
      .then(show, ({ data }: HttpFailure) => show([], data?.key ?? data?.message))
  }

  onTypeAheadSelect(client: PractitionerClient) {
    this.typeAheadSelectedClient = client
  }
}

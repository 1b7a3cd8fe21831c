/*
 * Loads an organisation's program types in pages and gathers them in one growing list.
 * fetchProgramTypes gets a given page, getProgramTypes goes on to the next, and clear starts over.
 * Since pages are appended, reading from page 1 again needs a clear first, or entries would appear
 * twice.
 */
import { ConfigurationTypesService } from '../../clientservices/practitioners/configurationTypesService.ts'
import type { ProgramType } from '../../clientservices/practitioners/practiceAppointment.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'

const PROGRAM_TYPE_API_PATH = 'program-type'
const ITEMS_PER_PAGE = 25

interface Page {
  currentPage: number
  totalItems: number
  list: ProgramType[]
}

/** The kinds of care that an organisation has set up, page after page. */
export class ProgramTypesCtrl extends Controller {
  private readonly configuration = service(ConfigurationTypesService)
  /** What was asked for before the form was emptied belongs to nobody. */
  private round = 0

  programTypes: ProgramType[] = []
  isFetchingProgramTypes = false
  currentProgramTypesPage = 0
  totalProgramTypes = 0
  totalProgramTypesPages = 0

  async fetchProgramTypes(page = 1) {
    const { round } = this
    this.isFetchingProgramTypes = true
    const reply = await this.configuration.getConfigurationTypes(PROGRAM_TYPE_API_PATH, { page }).then(
      ({ data }) => data as Page,
      () => undefined,
    )
    // After a clear, an old reply must change nothing, not even isFetchingProgramTypes, which may
    // already belong to a newer request.
    if (round !== this.round) return
    this.isFetchingProgramTypes = false
    if (!reply) {
      this.programTypes = []
      return
    }
    this.currentProgramTypesPage = reply.currentPage
    this.totalProgramTypes = reply.totalItems
    // With 51 items and 25 to a page this gives 3; with none it gives 0, and nothing further is
    // fetched.
    this.totalProgramTypesPages = Math.ceil(reply.totalItems / ITEMS_PER_PAGE)
    this.programTypes.push(...reply.list)
  }

  async getProgramTypes() {
    const { currentProgramTypesPage: page, totalProgramTypesPages: pages } = this
    // Needs a first page from fetchProgramTypes, since page 0 stops here. Calls during a running
    // fetch are dropped, so one page is not asked for twice.
    if (page > 0 && page < pages && !this.isFetchingProgramTypes) await this.fetchProgramTypes(page + 1)
  }

  /** The one that new sessions start with, if there is one. */
  getDefault() {
    return this.configuration.getDefaultAppointmentSchedulingType().then(
      ({ data }) => (data as ProgramType | undefined) ?? null,
      () => null,
    )
  }

  getById(id: number) {
    return this.configuration.getConfigurationTypeById(PROGRAM_TYPE_API_PATH, id).then(
      ({ data }) => (data as ProgramType | undefined) ?? null,
      () => null,
    )
  }

  clear() {
    this.round++
    this.programTypes = []
    this.isFetchingProgramTypes = false
    this.currentProgramTypesPage = this.totalProgramTypes = this.totalProgramTypesPages = 0
  }
}

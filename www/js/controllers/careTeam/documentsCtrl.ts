import { DocumentsService, type CareteamDocument } from '../../clientservices/careTeam/documentsService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl, type ScreenState } from '../../foundation/screenCtrl.ts'

/** All that the care team has written down for the member. */
export class DocumentsCtrl extends ScreenCtrl {
  private readonly service = service(DocumentsService)
  isLoading = false
  hasFailed = false

  constructor(state: ScreenState) {
    super(state)
    // Not by way of the tab, which fetches them.
    if (!this.documents.length) void this.load()
  }

  get documents() {
    return this.service.careteamDocuments
  }

  async load() {
    this.isLoading = true
    this.hasFailed = false
    try {
      await this.service.getCareteamDocuments(false, true)
    } catch (error) {
      this.hasFailed = true
      reportUnlessHttp(error, 'The documents cannot be fetched')
    }
    this.isLoading = false
  }

  openCareTeamDocument(document: CareteamDocument) {
    return this.service.openCareTeamDocument(document)
  }
}

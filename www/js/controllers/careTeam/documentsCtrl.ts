import { DocumentsService, type CareteamDocument } from '../../clientservices/careTeam/documentsService.ts'
import { service } from '../../foundation/reactive.ts'
import { ScreenCtrl } from '../../foundation/screenCtrl.ts'

/** All that the care team has written down for the member. */
export class DocumentsCtrl extends ScreenCtrl {
  private readonly service = service(DocumentsService)

  get documents() {
    return this.service.careteamDocuments
  }

  openCareTeamDocument(document: CareteamDocument) {
    return this.service.openCareTeamDocument(document)
  }
}

import { Service, service } from '../../foundation/reactive.ts'
import { AccountService } from '../account/accountService.ts'
import { AuthHttp } from '../core/authHttp.ts'

/** What practitioners set for themselves, and the directory of their colleagues. */
export class PracticeAccountService extends Service {
  private readonly authHttp = service(AuthHttp)

  /** The contract on health information is signed. */
  baaSigned() {
    return this.authHttp.post('/practitioner/setBaaSigned')
  }

  /** Whether members find the practitioner in the public directory. */
  updateDirectoryVisibility(publicDirectory: boolean) {
    const practitioner = service(AccountService).getAccountUser().practitioner!
    Object.assign(practitioner, { publicDirectory })
    return this.authHttp.post('/practitioner/account', practitioner)
  }

  /** An address to which a file of that type can be sent. */
  presignURL(type: string, userId?: number) {
    return this.authHttp.get('/practitioner/presignURL', { params: { type, userId } })
  }

  setPhotoURL(url: string, practitionerId: number) {
    return this.authHttp.post('/practitioner/setPhotoURL', { url, practitionerId })
  }

  getClinicianInfo(practitionerId: number) {
    return this.authHttp.get(`/practitioner/${practitionerId}`)
  }

  getAllClinicians({ currentPage = 1, sortAscending, sortBy = 'name' }: DirectoryOptions = {}) {
    return this.authHttp.get('/practitioner/practitioners', {
      params: { currentPage, sort: sortAscending, sortBy },
    })
  }

  /** Once fulfilled, the canceller ends the request. */
  searchPractitionerList(view: string, query = '', canceller?: Promise<unknown>) {
    return this.authHttp.get('/practitioner/practitioners/search', {
      params: { view: view.toUpperCase(), query, role: 'PRACTITIONER' },
      ...(canceller && { timeout: canceller }),
    })
  }

  deleteClinician(clinicianId: number) {
    return this.authHttp.delete(`/practitioner/${clinicianId}`)
  }

  getActivityLog({ page = 1, practitionerId, clientId }: ActivityLogOptions = {}) {
    return this.authHttp.get('/practitioner/log', { params: { currentPage: page, practitionerId, clientId } })
  }
}

interface DirectoryOptions {
  currentPage?: number
  sortAscending?: boolean
  sortBy?: string
}

interface ActivityLogOptions {
  page?: number
  practitionerId?: number
  clientId?: number
}

import { service, Service } from '../../foundation/reactive.ts'
import type { Practitioner } from '../careTeam/careTeam.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { DeviceService } from '../memberSession/deviceService.ts'
import { therapyUnavailableModal } from './modals.ts'

/** What the member wishes of a therapist. */
export interface ClinicianPreferences {
  /** A state of the US, by its two letters. */
  location: { state: string }
  genders?: string[]
  /** Ids of `TherapistOptions`. */
  languages?: number[]
  specialties?: number[]
}

/** What the therapists of a state have. */
export interface TherapistOptions {
  languages?: { id: number; language: string }[]
  genders?: string[]
  specialties?: { id: number; specialty: string }[]
}

export interface MatchingTherapist extends Practitioner {
  /** Of what the member wishes, in percent. */
  preferencesPercentage: number
}

export interface ClinicianPage {
  list?: MatchingTherapist[]
  currentPage: number
  totalItems: number
  itemsPerPage: number
}

/** Pays for therapy. */
export interface SponsorOrganization {
  id: number
  name: string
  /** "bus": an employer. */
  organizationType?: string
  /** Its cards have no group number. */
  hideGroupId?: boolean
  /** Pictures of its card, with the member id and with the group number marked. */
  image1Url?: string
  image2Url?: string
}

export interface HomeAddress {
  address: string
  city: string
  /** By its two letters. */
  state: string
  postalCode: string
}

export interface InsuranceInfo {
  firstName: string
  lastName: string
  /** At the start of the day in UTC, in milliseconds. */
  birthDate: number
  gender: string
  phone: string
  location: HomeAddress
  memberId: string
  groupPolicyId?: string
  insuranceCarrierId: number
}

/** Finds therapists for a member who has none. What fails is left to the callers to tell. */
export class TherapistSearchService extends Service {
  private readonly authHttp = service(AuthHttp)
  private readonly device = service(DeviceService)

  getTherapistCountForState(state: string) {
    return this.authHttp.get<{ clinicians: number }>('/account/clinicianCount', { params: { state } })
  }

  showTherapyUnavailableModal(stateAbbr: string) {
    void therapyUnavailableModal.show({ stateAbbr })
  }

  /** Writes to the member once there are therapists in their state. */
  contactMe(state: string) {
    const sets = `wish for therapists in ${state}`
    return this.authHttp.post('/account/contactRequest', undefined, { params: { state }, sets })
  }

  /** Carriers that serve the state. */
  searchForInsurance(query: string, state: string) {
    const params = { query, state }
    return this.authHttp.getList<SponsorOrganization>('/organizations/search-eligibility/carrier', { params })
  }

  /** Whoever may pay for a member's therapy, employers too. */
  searchForSponsorOrgs(query: string) {
    return this.authHttp.getList<SponsorOrganization>('/organizations/searcheligibility', {
      params: { query },
    })
  }

  /** Writes to the member once their health plan pays for therapy here. */
  contactInFuture(userId: number, insuranceCarrierId: number) {
    const sets = `wish for plan ${insuranceCarrierId}`
    return this.authHttp.post('/account/contactinfuture', { userId, insuranceCarrierId }, { sets })
  }

  saveInsuranceInfo(info: InsuranceInfo) {
    return this.authHttp.put('/account/insurance', info, { sets: 'health plan' })
  }

  async getClinicianPreferences(state: string, insuranceCarrierId?: number | null) {
    const params = { state, insuranceCarrierId }
    return (await this.authHttp.get<TherapistOptions>('/support/therapistOptions', { params })).data
  }

  /** Fails when any of them cannot be saved: the member then sees that at once. */
  async saveClinicianPreferences({ location, genders, languages, specialties }: ClinicianPreferences) {
    const wishes = { location, genders, languages, specialties }
    await Promise.all(
      Object.entries(wishes).map(([name, value = []]) => {
        const preference = `clinician_${name}`
        const sets = `preference ${preference}`
        return Object.keys(value).length
          ? this.authHttp.post('/account/preference', { preference, value: JSON.stringify(value) }, { sets })
          : this.authHttp.post('/account/clearPreference', { preference }, { sets })
      }),
    )
  }

  getClinicians(preferences: ClinicianPreferences, page?: number) {
    return this.search('/account/clinicians', preferences, page)
  }

  /** Those whom the member's insurance pays. */
  getInsuranceClinicians(preferences: ClinicianPreferences, page?: number) {
    const wanted = { ...preferences, deviceInfo: this.device.deviceInfo }
    return this.search('/account/insurance/clinicians', wanted, page)
  }

  private search(path: string, wanted: ClinicianPreferences, page?: number) {
    return this.authHttp.post<ClinicianPage>(path, wanted, { params: { currentPage: page || 1 } })
  }
}

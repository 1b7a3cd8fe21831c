import { Environment } from '../../clientservices/core/environmentService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import {
  TherapistSearchService,
  type SponsorOrganization,
} from '../../clientservices/therapy/therapistSearchService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import type { OrganizationData } from './insuranceFields.ts'

const SEARCH_PAUSE = 500
const MIN_QUERY_LENGTH = 3

/** Finds health plans of the member's state while their name is typed. */
export class PlanSearch extends Controller {
  private readonly therapists = service(TherapistSearchService)
  /** Has the text of the field: the query, or the name of the plan that was picked. */
  private readonly organizationData: Pick<OrganizationData, 'insurance'>
  private readonly location: { state: string }
  selectedOrganization: SponsorOrganization | undefined
  insurers: SponsorOrganization[] = []
  insuranceModalState: '' | 'results' | 'no-results' | 'supported' = ''
  isSearching = false
  private latestSearch = 0
  private stopWaiting?: (() => void) | undefined

  constructor(organizationData: PlanSearch['organizationData'], location: PlanSearch['location']) {
    super()
    this.organizationData = organizationData
    this.location = location
  }

  /** Phones of this kind open no keyboard by themselves. */
  get isReadyToType() {
    return this.insuranceModalState !== 'supported' && !service(Environment).isIos()
  }

  /** Not while another plan is looked for. */
  get isSupported() {
    return this.insuranceModalState === 'supported' && !this.isSearching
  }

  /** With every letter. */
  typeSearch(text: string) {
    this.organizationData.insurance = text
    this.stopWaiting?.()
    this.stopWaiting = this.later(SEARCH_PAUSE, () => void this.searchSponsorOrgs())
  }

  async searchSponsorOrgs() {
    this.endWaiting()
    const query = this.organizationData.insurance.trim()
    if (!query) return this.clearSearch()
    if (query.length < MIN_QUERY_LENGTH) return
    const search = ++this.latestSearch
    const isLatest = () => search === this.latestSearch && !this.hasEnded
    this.isSearching = true
    try {
      const insurers = await this.therapists.searchForInsurance(query, this.location.state)
      if (!isLatest()) return
      this.insurers = insurers
      this.insuranceModalState = insurers.length ? 'results' : 'no-results'
    } catch (error) {
      if (isLatest()) tellFailure(error, t('PREMIUM_INSURANCE_SEARCH_ERROR'))
    } finally {
      if (isLatest()) this.isSearching = false
    }
  }

  /** What was typed is looked for at once. Otherwise the field names the plan that was picked. */
  leaveSearch() {
    if (this.stopWaiting) void this.searchSponsorOrgs()
    if (this.isSupported) this.organizationData.insurance = this.selectedOrganization!.name
  }

  clearSearch() {
    this.forgetSearches()
    this.insuranceModalState = ''
    this.organizationData.insurance = ''
    this.insurers = []
  }

  pick(insurance: SponsorOrganization) {
    this.forgetSearches()
    this.selectedOrganization = insurance
    this.organizationData.insurance = insurance.name
    this.insuranceModalState = 'supported'
  }

  private endWaiting() {
    this.stopWaiting?.()
    this.stopWaiting = undefined
  }

  /** No reply counts any more. */
  private forgetSearches() {
    this.endWaiting()
    this.latestSearch++
    this.isSearching = false
  }
}

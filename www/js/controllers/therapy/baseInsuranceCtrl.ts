import { Mask } from 'maska'
import GenderHelp from '../../../views/therapy/upgrade/genderHelp.modal.vue'
import CardHelp from '../../../views/therapy/upgrade/insuranceCardHelp.modal.vue'
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { PersonalDetails } from '../../clientservices/account/accountUser.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { Environment } from '../../clientservices/core/environmentService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import {
  TherapistSearchService,
  type InsuranceInfo,
  type SponsorOrganization,
} from '../../clientservices/therapy/therapistSearchService.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { Template } from '../../router/screen.ts'
import { readDate, usDate } from '../../helpers/validation.ts'
import { t } from '../../texts.ts'
import {
  FIELDS,
  PHONE_MASK,
  ZIP_MASK,
  insuranceFieldError,
  type InsuranceField,
  type OrganizationData,
} from './insuranceFields.ts'

declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    'health plan': {
      /** The account has what is missing. */
      organizationData: Partial<OrganizationData>
      selectedOrganization: SponsorOrganization | undefined
      /** Where the plan was looked for. */
      state: string
    }
  }
}

const DRAFT = 'health plan'
const SEARCH_PAUSE = 500
const MIN_QUERY_LENGTH = 3
const GENDERS_PAUSE = 5000

/** Cards have these in different places: where, is shown by a picture of the plan's own, or a usual one. */
const CARD_NUMBERS = {
  memberId: {
    modalId: 'MemberIDHelpModal',
    name: 'INSURANCE_MEMBER_ID',
    description: 'INSURANCE_POLICY_MEMBER_ID_NUMBER_HELP_DESCRIPTION',
    ownPicture: 'image1Url',
    usualPicture: 'img/insurance/insurance-card-member-id.png',
  },
  groupId: {
    modalId: 'GroupIDHelpModal',
    name: 'GROUP_NUMBER',
    description: 'INSURANCE_POLICY_GROUP_ID_NUMBER_HELP_DESCRIPTION',
    ownPicture: 'image2Url',
    usualPicture: 'img/insurance/insurance-card-group-id.png',
  },
} as const

interface Options {
  /** The member's state, whose carriers are found. */
  location: { state: string }
  /** In years. */
  requiredMinAge: number
}

/** Finds the member's health plan, then asks for what it needs to know of them. */
export class BaseInsuranceCtrl extends Controller {
  private readonly account = service(AccountService)
  private readonly drafts = service(Drafts)
  private readonly environment = service(Environment)
  private readonly overlays = service(OverlayService)
  private readonly profile = service(ProfileService)
  private readonly therapists = service(TherapistSearchService)

  readonly location: Options['location']
  readonly requiredMinAge: number
  /** Who is old enough was born before. */
  readonly maxValidAgeDate = new Date()

  readonly organizationData: OrganizationData = {
    ...{ insurance: '', memberId: '', groupId: '' },
    ...{ firstName: '', lastName: '', dateOfBirth: undefined, gender: '', phone: '' },
    ...{ address: '', city: '', state: '', postalCode: '' },
  }
  selectedOrganization: SponsorOrganization | undefined
  insurers: SponsorOrganization[] = []
  insuranceModalState: '' | 'results' | 'no-results' | 'supported' = ''
  isSearching = false
  /** Every field says what is wrong with it. */
  checkValidate = false
  genderOptions: Record<string, string> = {}
  /** What the open help is about. */
  cardHelp: (typeof CARD_NUMBERS)[keyof typeof CARD_NUMBERS] = CARD_NUMBERS.memberId

  private openHelp = ''

  private latestSearch = 0
  private stopWaiting?: (() => void) | undefined

  constructor({ location, requiredMinAge }: Options) {
    super()
    this.location = location
    this.requiredMinAge = requiredMinAge
    this.maxValidAgeDate.setFullYear(this.maxValidAgeDate.getFullYear() - requiredMinAge)
    void this.loadGenders()
    this.takeDraft()
    this.watch(
      () => ({
        organizationData: { ...this.organizationData },
        selectedOrganization: this.selectedOrganization,
        state: location.state,
      }),
      (draft) => this.drafts.keep(DRAFT, draft),
    )
  }

  /** Some plans have no group numbers. */
  get hideGroupIdField() {
    return !!this.selectedOrganization?.hideGroupId
  }

  /** Not while another plan is looked for. */
  get isSupported() {
    return this.insuranceModalState === 'supported' && !this.isSearching
  }

  /** Phones of this kind open no keyboard by themselves. */
  get isReadyToType() {
    return this.insuranceModalState !== 'supported' && !this.environment.isIos()
  }

  get isValid() {
    return FIELDS.every((field) => !this.errorOf(field))
  }

  errorOf(field: InsuranceField) {
    if (field === 'groupId' && this.hideGroupIdField) return
    const text = this.organizationData[field] ?? ''
    const isUnknown = field === 'gender' && !(text in this.genderOptions)
    const error = insuranceFieldError(field, isUnknown ? '' : text, this.maxValidAgeDate)
    return error && t(error.key, { max: error.max ?? '', minAge: this.requiredMinAge })
  }

  /** With every letter of the search. */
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
      const { data } = await this.therapists.searchForInsurance(query, this.location.state)
      if (!isLatest()) return
      this.insurers = data
      this.insuranceModalState = data.length ? 'results' : 'no-results'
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
    this.checkValidate = false
    this.insuranceModalState = ''
    this.organizationData.insurance = ''
    this.insurers = []
  }

  /** The member has picked one. */
  checkInsurance(insurance: SponsorOrganization) {
    this.forgetSearches()
    const isOther = insurance.id !== this.selectedOrganization?.id
    this.selectedOrganization = insurance
    this.organizationData.insurance = insurance.name
    this.insuranceModalState = 'supported'
    // The numbers of another card.
    if (isOther && this.isKnownPlan) Object.assign(this.organizationData, { memberId: '', groupId: '' })
    this.autofillForm()
  }

  /** From the account. What the member has typed stays. */
  autofillForm() {
    const { firstName, lastName, birthDate, gender, phone, location } = this.known
    const { memberId, groupPolicyId: groupId } = this.isKnownPlan ? this.known : {}
    const known = {
      ...{ firstName, lastName, gender, memberId, groupId },
      dateOfBirth: typeof birthDate === 'number' ? usDate(birthDate) : undefined,
      phone: shownPhone(phone || this.account.getAccountUser().user?.phone),
      address: location?.address,
      city: location?.city,
      state: location?.state || this.location.state,
      postalCode: new Mask({ mask: ZIP_MASK }).masked(location?.postalCode ?? ''),
    }
    for (const [field, text] of Object.entries(known) as [keyof typeof known, string | undefined][])
      this.organizationData[field] ||= text ?? ''
  }

  /** As the server wants it. */
  get insuranceInfo(): InsuranceInfo {
    const { firstName, lastName, dateOfBirth, gender, phone, memberId, groupId } = this.organizationData
    const { address, city, state, postalCode } = this.organizationData
    // What was typed for an earlier plan must not travel with one that has no group numbers.
    const hasGroupId = !this.hideGroupIdField || this.isKnownPlan
    return {
      ...{ firstName, lastName, gender, memberId },
      ...(hasGroupId && groupId && { groupPolicyId: groupId }),
      birthDate: readDate(dateOfBirth!)!,
      phone: phone.replace(/\D/g, ''),
      location: { address, city, state, postalCode },
      insuranceCarrierId: this.selectedOrganization!.id,
    }
  }

  /** The account has it now, but knows the plan only by its number. */
  keepOnlyPlan() {
    const { selectedOrganization, location } = this
    const organizationData = { insurance: selectedOrganization!.name }
    this.drafts.keep(DRAFT, { organizationData, selectedOrganization, state: location.state })
    broadcast('event:userContextRefreshRequest')
  }

  showGenderHelpModal() {
    this.showHelp('GenderHelpModal', GenderHelp, 'box')
  }

  showMemberIDHelpModal() {
    this.showCardHelp('memberId')
  }

  showGroupIDHelpModal() {
    this.showCardHelp('groupId')
  }

  get cardPicture() {
    const { ownPicture, usualPicture } = this.cardHelp
    return (this.environment.isOnline() && this.selectedOrganization?.[ownPicture]) || usualPicture
  }

  closeHelp() {
    this.overlays.closeModal(this.openHelp)
  }

  private get known(): Partial<PersonalDetails> {
    return this.account.getAccountUser().account ?? {}
  }

  /** The account has the numbers of its card. */
  private get isKnownPlan() {
    return !!this.selectedOrganization && this.selectedOrganization.id === this.known.insuranceCarrierId
  }

  private showCardHelp(field: keyof typeof CARD_NUMBERS) {
    this.cardHelp = CARD_NUMBERS[field]
    this.showHelp(this.cardHelp.modalId, CardHelp, 'page')
  }

  private showHelp(modalId: string, template: Template<BaseInsuranceCtrl>, frame: 'page' | 'box') {
    this.openHelp = modalId
    void this.overlays.modal.open({ modalId, template, frame, vm: this })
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

  /** Nobody could go on without them, so it tries until they are there. */
  private async loadGenders() {
    try {
      const { data } = await this.profile.getGenders()
      this.genderOptions = Object.fromEntries(
        data.map(({ genderKey, genderLabel }) => [genderKey, genderLabel]),
      )
    } catch {
      this.later(GENDERS_PAUSE, () => void this.loadGenders())
    }
  }

  private takeDraft() {
    const draft = this.drafts.get(DRAFT)
    if (!draft) return
    const isSameState = draft.state === this.location.state
    Object.assign(this.organizationData, draft.organizationData)
    this.selectedOrganization = draft.selectedOrganization
    const { insurance, state } = this.organizationData
    // It came from the question before, which has another answer now.
    if (!isSameState && state === draft.state) this.organizationData.state = ''
    if (isSameState && insurance && insurance === this.selectedOrganization?.name) {
      this.insuranceModalState = 'supported'
      this.autofillForm()
    } else if (insurance) void this.searchSponsorOrgs()
  }
}

/** Accounts may know it with the country code, or from elsewhere. */
function shownPhone(phone?: string | null) {
  const digits = (phone ?? '').replace(/\D/g, '').replace(/^1(?=\d{10}$)/, '')
  return digits.length === 10 ? new Mask({ mask: PHONE_MASK }).masked(digits) : ''
}

import { Mask } from 'maska'
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { PersonalDetails } from '../../clientservices/account/accountUser.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import { NavigationService } from '../../clientservices/shell/navigationService.ts'
import {
  TherapistSearchService,
  type InsuranceInfo,
  type SponsorOrganization,
} from '../../clientservices/therapy/therapistSearchService.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { readDate, usDate } from '../../helpers/validation.ts'
import { shownUsPhone } from '../../helpers/usPhone.ts'
import { t } from '../../texts.ts'
import { CardHelp } from './cardHelp.ts'
import {
  FIELDS,
  PHONE_MASK,
  ZIP_MASK,
  insuranceFieldError,
  type InsuranceField,
  type OrganizationData,
} from './insuranceFields.ts'
import { PlanSearch } from './planSearch.ts'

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
const GENDERS_PAUSE = 5000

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
  private readonly profile = service(ProfileService)

  readonly location: Options['location']
  readonly requiredMinAge: number
  /** Who is old enough was born before. */
  readonly maxValidAgeDate = new Date()

  readonly organizationData: OrganizationData = {
    ...{ insurance: '', memberId: '', groupId: '' },
    ...{ firstName: '', lastName: '', dateOfBirth: undefined, gender: '', phone: '' },
    ...{ address: '', city: '', state: '', postalCode: '' },
  }
  readonly search: PlanSearch
  readonly help: CardHelp
  /** Every field says what is wrong with it. */
  checkValidate = false
  genderOptions: Record<string, string> = {}

  constructor({ location, requiredMinAge }: Options) {
    super()
    this.location = location
    this.requiredMinAge = requiredMinAge
    this.search = this.part(PlanSearch, this.organizationData, location)
    this.help = this.part(CardHelp, this.search)
    this.maxValidAgeDate.setFullYear(this.maxValidAgeDate.getFullYear() - requiredMinAge)
    void this.loadGenders()
    this.takeDraft()
    this.watch(
      () => ({
        organizationData: { ...this.organizationData },
        selectedOrganization: this.search.selectedOrganization,
        state: location.state,
      }),
      (draft) => this.drafts.keep(DRAFT, draft),
    )
    this.watch(
      () => !this.search.insuranceModalState,
      (isCleared) => isCleared && (this.checkValidate = false),
    )
  }

  /** Some plans have no group numbers. */
  get hideGroupIdField() {
    return !!this.search.selectedOrganization?.hideGroupId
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

  /** The member has picked one. */
  checkInsurance(insurance: SponsorOrganization) {
    const isOther = insurance.id !== this.search.selectedOrganization?.id
    this.search.pick(insurance)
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
      phone: shownUsPhone(phone || this.account.getAccountUser().user?.phone, PHONE_MASK),
      address: location?.address,
      city: location?.city,
      state: location?.state || this.location.state,
      postalCode: new Mask({ mask: ZIP_MASK }).masked(location?.postalCode ?? ''),
    }
    for (const [field, text] of Object.entries(known) as [keyof typeof known, string | undefined][])
      this.organizationData[field] ||= text ?? ''
  }

  /** The plan that was picked does not pay yet: the member wants to hear when it does. */
  async contactMe() {
    const tell = (text: string) => service(GeneralService).showToast(text, false, 'bottom')
    const [userId, plan] = [this.account.getUserId(), this.search.selectedOrganization]
    if (!userId || !plan) return
    try {
      await service(TherapistSearchService).contactInFuture(userId, plan.id)
      service(NavigationService).goBack()
      tell(t('INSURANCE_TOAST'))
    } catch (error) {
      tellFailure(error, t('INSURANCE_TOAST_ERROR'), tell)
    }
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
      insuranceCarrierId: this.search.selectedOrganization!.id,
    }
  }

  /** The account has it now, but knows the plan only by its number. */
  keepOnlyPlan() {
    const { selectedOrganization } = this.search
    const organizationData = { insurance: selectedOrganization!.name }
    this.drafts.keep(DRAFT, { organizationData, selectedOrganization, state: this.location.state })
    broadcast('event:userContextRefreshRequest')
  }

  private get known(): Partial<PersonalDetails> {
    return this.account.getAccountUser().account ?? {}
  }

  /** The account has the numbers of its card. */
  private get isKnownPlan() {
    const { selectedOrganization: plan } = this.search
    return !!plan && plan.id === this.known.insuranceCarrierId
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
    this.search.selectedOrganization = draft.selectedOrganization
    const { insurance, state } = this.organizationData
    // It came from the question before, which has another answer now.
    if (!isSameState && state === draft.state) this.organizationData.state = ''
    if (isSameState && insurance && insurance === this.search.selectedOrganization?.name) {
      this.search.insuranceModalState = 'supported'
      this.autofillForm()
    } else if (insurance) void this.search.searchSponsorOrgs()
  }
}

/*
 * Fills, checks and sends the form with which a practitioner invites a client or changes one.
 * newClient and updateClient both go through open, which fetches the genders, builds a fresh
 * editClient and asks the host for the modal. saveClient checks that object and hands it to invite
 * or change, depending on whether the client picked at opening has an id. The host's modal, isOpen
 * and editClient belong together: closeEditClientModal must end a form before another can open.
 * Failures of saving end in tell, which picks the text to show.
 */
import { AccountService } from '../../clientservices/account/accountService.ts'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import { CountriesService, type Country } from '../../clientservices/core/countriesService.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import type { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { tellFailure } from '../../clientservices/core/tellFailure.ts'
import type {
  ClientLocation,
  EditedClient,
  PractitionerClient,
} from '../../clientservices/practitioners/client.ts'
import { ClientsService } from '../../clientservices/practitioners/clientsService.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { getUSStates } from '../../helpers/usStates.ts'
import { usDate } from '../../helpers/validation.ts'
import { t, type TextKey } from '../../texts.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:newClientAdded': undefined
    'event:reloadActiveStatusClients': undefined
  }
}

/** The screen that shows the form. */
export interface ClientFormHost {
  /** Opens `EditClientModal`, unless it is open. */
  openEditClientModal(): void
  closeEditClientModal(): Promise<unknown>
  refreshClients(): unknown
}

const UNITED_STATES: Country = { country: 'United States', countryCode: 'US' }
/**
 * Gives a new object at each call, because clientLocation and therapyLocation are edited
 * separately and must not share one.
 */
const emptyLocation = (): ClientLocation => ({
  ...{ id: null, address: null, city: null, county: null },
  ...{ state: null, postalCode: null, country: null },
})

/** By the code of the server's refusal. */
const CONFLICTS: Record<number, TextKey> = {
  1001: 'ERROR_RESPONSE_1001',
  1002: 'ERROR_RESPONSE_1002',
  1004: 'CLIENT_ID_IN_USE',
}

/** Invites a client, or changes what is known of one. */
export class ClientFormCtrl extends Controller {
  private readonly account = service(AccountService)
  private readonly clientsService = service(ClientsService)
  private readonly host: ClientFormHost

  readonly PHONE_NUMBER_REGEX = /\(\d{3}\) \d{3}-\d{4}/
  readonly ZIPCODE_REGEX = /^\d{5}$/
  readonly isEmailValid = service(GeneralService).isEmailValid
  readonly currentDate = new Date()

  isOpen = false
  /**
   * A working copy that the inputs write to. The client it came from stays as it was until the
   * server has accepted the change.
   */
  editClient?: EditedClient
  /** The one that is changed; none for a new one. */
  client?: PractitionerClient | undefined
  genderList: { genderKey: string; genderLabel: string }[] = []
  locations = {
    countries: [] as Country[],
    defaultCountries: [UNITED_STATES],
    states: getUSStates(),
  }
  selfAssignAvailable = false
  isScheduler = false
  assignToSelf = { checked: false }
  submittingClient = false
  isEmailRequired = false
  errorMessage = ''
  clientInviteCode?: string
  downloadPrompt?: string
  showClientConfirmationModal = false

  constructor(host: ClientFormHost) {
    super()
    this.host = host
  }

  /**
   * False as long as no form is filled. The comparison is with the full name 'United States',
   * which is why locationOf rewrites 'USA' on the way in.
   */
  get isLocationCountryUS() {
    return this.editClient?.clientLocation.country === UNITED_STATES.country
  }

  get isTherapyLocationCountryUS() {
    return this.editClient?.therapyLocation.country === UNITED_STATES.country
  }

  /** Some fields may be known already. */
  newClient(known?: {
    userId?: number
    firstName?: string
    lastName?: string
    email?: string
    ntstClientId?: string
  }) {
    return this.open(() => {
      this.errorMessage = ''
      this.isScheduler = this.account.isClinicianScheduler()
      // Assigning the client to oneself is a choice just for those who are both practitioner and
      // scheduler, and it starts ticked for them. invite decides for the others without asking.
      this.selfAssignAvailable = this.account.isPractitioner() && this.isScheduler
      this.assignToSelf.checked = this.selfAssignAvailable
      // Forgets the client of an earlier change. Otherwise saveClient would take the new one for a
      // known one and update it instead of inviting.
      this.client = undefined
      const { userId = null, firstName, lastName, email, ntstClientId = null } = known ?? {}
      this.editClient = {
        userId,
        account: { firstName, lastName, email, ntstClientId, birthDate: null, phone: null, gender: null },
        message: '',
        sendEmail: !!known,
        clientLocation: emptyLocation(),
        therapyLocation: emptyLocation(),
      }
    })
  }

  /**
   * Copies the fields one by one, with null for missing values, so that typing in the form does
   * not show in the lists that hold the same client.
   */
  updateClient(client: PractitionerClient) {
    return this.open(() => {
      const { firstName, lastName, email, birthDate, phone, gender } = client.account
      this.client = client
      this.editClient = {
        userId: client.userId ?? null,
        account: {
          ...{ firstName, lastName, email, phone, birthDate: birthDate ?? null, gender: gender ?? null },
          ntstClientId: client.ntstClientId ?? null,
          emailEditable: client.emailEditable,
        },
        message: '',
        sendEmail: false,
        clientLocation: locationOf(client.clientLocation),
        therapyLocation: locationOf(client.therapyLocation),
      }
    })
  }

  toggleSendEmail() {
    this.editClient!.sendEmail = !this.editClient!.sendEmail
  }

  /**
   * A message and the wish to send an email belong to the earlier choice, so both are reset
   * whichever way the box is switched. It needs a filled form.
   */
  toggleAssignToSelfCheckbox() {
    Object.assign(this.editClient!, { message: '', sendEmail: false })
  }

  /**
   * County and state are kept for the United States alone. With state 'OR' and the country changed
   * to 'Canada', both become null, so no leftover state is sent.
   */
  changeClientLocationCountry() {
    if (!this.isLocationCountryUS)
      Object.assign(this.editClient!.clientLocation, { county: null, state: null })
  }

  changeTherapyLocationCountry() {
    if (!this.isTherapyLocationCountryUS)
      Object.assign(this.editClient!.therapyLocation, { county: null, state: null })
  }

  getLocationCountryCode() {
    const { country } = this.editClient?.clientLocation ?? {}
    return country ? service(CountriesService).getCountryCode(country, this.locations.countries) : undefined
  }

  /**
   * Stops silently when a check fails, leaving the form open; isEmailRequired stays set so the
   * screen can tell that the email is missing. A failed request also leaves the form open for
   * another try.
   */
  async saveClient(form: { isValid: boolean }) {
    const { client, editClient } = this
    // A second press while the first request is on its way is dropped, so one client is not
    // invited twice.
    if (!editClient || this.submittingClient) return
    // Either id is enough to count as known; a client who has just an accountId is changed, not
    // invited.
    const isNew = !client?.id && !client?.accountId
    // A scheduler who does not take the client on must give an email, and so must whoever ticks
    // sendEmail. A scheduler with assignToSelf ticked and sendEmail off may leave it empty.
    // Changing a known client does not demand one.
    this.isEmailRequired = isNew && ((this.isScheduler && !this.assignToSelf.checked) || editClient.sendEmail)
    this.errorMessage = ''
    const { account } = editClient
    // The birth date is compared with null because 0 is a valid one, 1 January 1970; a plain falsy
    // test would refuse it.
    if (!form.isValid || account.birthDate == null || (this.isEmailRequired && !account.email)) return

    // An emptied input holds '', which is sent as null, the same value as for a client without
    // this id.
    account.ntstClientId ||= null
    this.submittingClient = true
    try {
      if (isNew) await this.invite(editClient)
      else await this.change(client!, editClient)
    } catch (error) {
      this.tell(error as HttpFailure)
    } finally {
      this.submittingClient = false
    }
  }

  /**
   * The host closes first, and isOpen falls after that, so open refuses a new form until the old
   * modal is gone. Without closeWithoutRefresh, both events and the host's refresh follow, so that
   * other lists take in the change.
   */
  async closeEditClientModal(closeWithoutRefresh = false) {
    await this.host.closeEditClientModal()
    this.isOpen = false
    this.showClientConfirmationModal = false
    if (closeWithoutRefresh) return
    broadcast('event:newClientAdded')
    broadcast('event:reloadActiveStatusClients')
    this.host.refreshClients()
  }

  /** The form is of no use without the genders. */
  private async open(fill: () => void) {
    if (this.isOpen) return
    const genders = await service(ProfileService)
      .getGenders()
      .catch(() => undefined)
    // Asks isOpen again, since two quick calls can both pass the first check and wait for the
    // genders. The first to come back opens the form and the second stops here. There is no await
    // between this check and setting isOpen, which keeps it to one modal.
    if (!genders || this.isOpen || this.hasEnded) return
    this.genderList = genders.data
    fill()
    this.isOpen = true
    this.host.openEditClientModal()
    // The countries come after the modal is open, so a slow or failed reply does not hold up the
    // form; on failure the list stays as it was.
    const countries = await service(CountriesService)
      .getCountriesData()
      .catch(() => undefined)
    if (countries) this.locations.countries = countries.data
  }

  private async invite(editClient: EditedClient) {
    // A practitioner who is no scheduler takes the client on without being asked; a scheduler does
    // so if the box is ticked. For everyone else practitionerId is null.
    const looksAfterThem = this.account.isPractitioner() && (!this.isScheduler || this.assignToSelf.checked)
    editClient.practitionerId = looksAfterThem ? this.account.getAccountUser().practitioner!.id : null
    const { data } = await this.clientsService.inviteClient(editClient)
    // Without a practitioner the form closes at once and the lists refresh. Otherwise it stays
    // open with the invite code, and the refresh waits until closeEditClientModal is called from
    // there.
    if (!editClient.practitionerId) return this.closeEditClientModal()
    this.clientInviteCode = data.inviteCode
    this.downloadPrompt = t('CLIENT_ADDED_DOWNLOAD_PROMPT')
    this.showClientConfirmationModal = true
  }

  private async change(client: PractitionerClient, editClient: EditedClient) {
    // The update needs the ids of both the client and the account, which updateClient did not copy
    // into the form.
    editClient.id = client.id
    editClient.account.id = client.account.id
    await this.clientsService.updateClient(editClient)
    await this.closeEditClientModal()
    const { firstName, lastName, email, gender, phone, birthDate, ntstClientId } = editClient.account
    const birthDateFormatted = birthDate === null ? null : usDate(birthDate)
    // Writes the accepted values into the very object that was passed to updateClient, so whoever
    // holds it sees them without fetching again. This must follow the request, or a refusal would
    // leave values on screen that the server does not have.
    Object.assign(client.account, {
      firstName,
      lastName,
      email,
      gender,
      phone,
      birthDate,
      birthDateFormatted,
    })
    // The edited locations are laid over the old ones: fields the form holds win, null included,
    // and others remain.
    Object.assign(client, {
      ntstClientId,
      phoneNumber: phone,
      clientLocation: { ...client.clientLocation, ...editClient.clientLocation },
      therapyLocation: { ...client.therapyLocation, ...editClient.therapyLocation },
    })
  }

  /**
   * A refusal with status 409 is told by its code: 1004 gives 'CLIENT_ID_IN_USE', while an
   * unlisted or missing code gives 'INVITE_CLIENT_CONFLICT'. Other statuses get the general text.
   */
  private tell(error: HttpFailure) {
    const key: TextKey =
      error.status === 409
        ? (CONFLICTS[error.data?.code ?? 0] ?? 'INVITE_CLIENT_CONFLICT')
        : 'INVITE_CLIENT_ERROR'
    tellFailure(error, t(key))
  }
}

/**
 * Returns a copy, or an empty location for none, so edits do not reach the client's own object.
 * 'USA' becomes 'United States', the spelling that the country getters compare with.
 */
function locationOf(location?: ClientLocation | null): ClientLocation {
  if (!location) return emptyLocation()
  const country = location.country === 'USA' ? UNITED_STATES.country : location.country
  return { ...location, country }
}

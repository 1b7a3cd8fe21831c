/*
 * Gathers a client's details and insurance for a modal or for the clipboard. Viewing and copying
 * both call loadInsurance, which asks the server, makes do with the name and connection if that
 * fails, and keeps the result in clientInsuranceDetails. The check for emptiness and the insurance
 * text read that shared state without loading, so one of the two has to come first. Apart from
 * that, it keeps track of which invite code was just copied and clears it after a while.
 */
import { GeneralService } from '../../clientservices/core/generalService.ts'
import type { PractitionerClient } from '../../clientservices/practitioners/client.ts'
import {
  ClientRecordsService,
  type InsuranceDetails,
} from '../../clientservices/practitioners/clientRecordsService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { usDate } from '../../helpers/validation.ts'
import { toMultilineText } from '../../helpers/texts.ts'
import { t } from '../../texts.ts'

/** The screen that shows a client's insurance. */
export interface InsuranceHost {
  /** Opens `viewClientInsurance`. */
  openClientInsuranceModal(): void
  closeViewClientInsuranceModal(): unknown
}

const COPIED_SHOWS = 1500

interface ClientInsuranceDetails {
  firstName: string
  lastName: string
  clientConnection: string | null
  insuranceCarrierName?: string | null
  birthDate?: number | null
  gender?: string | null
  memberId?: string | null
  groupPolicyId?: string | null
}

/** What a practitioner takes along of a client: details and insurance, to read or as text. */
export class ClientDetailsCtrl extends Controller {
  private readonly general = service(GeneralService)
  private readonly host: InsuranceHost
  /**
   * These texts are looked up once, when the controller is made.
   */
  private readonly connections = {
    INVITE_CODE: t('VIA_INVITE_CODE'),
    SELF_PAY: t('VIA_SELF_PAY'),
    VIA_INSURANCE: t('VIA_INSURANCE'),
  }
  /**
   * Does nothing at first, so the first copied code needs no check for a running timer.
   */
  private stopShowing = () => {}

  clientInsuranceDetails?: ClientInsuranceDetails
  /** The invite code that was copied a moment ago. */
  codeCopied?: string | undefined

  constructor(host: InsuranceHost) {
    super()
    this.host = host
  }

  get insuranceDetailsAreEmpty() {
    // Before a load there are no values, and every() is true for an empty list. Null, undefined
    // and an empty text count as empty; 0 does not.
    return Object.values(this.clientInsuranceDetails ?? {}).every((value) => value === '' || value == null)
  }

  async viewClientInsuranceDetails(client?: PractitionerClient) {
    if (!client) return
    // The modal waits for this, so it opens with this client's data. A failed request does not
    // keep it shut, as loadInsurance catches the failure.
    await this.loadInsurance(client)
    this.host.openClientInsuranceModal()
  }

  closeViewClientInsuranceModal() {
    return this.host.closeViewClientInsuranceModal()
  }

  /** Copies them. */
  async getClientDetailsAsText(client?: PractitionerClient) {
    if (!client) return
    const { account } = client
    const connection = this.connectionOf(client)
    // Replaces the shared details too, so a later insurance text is about this client.
    const insurance = await this.loadInsurance(client)
    // The optional sections appear only when their condition holds: spreading undefined or an
    // empty text adds no keys.
    const text = toMultilineText({
      'Client Details': {
        'First Name': account.firstName,
        'Last Name': account.lastName,
        Address: client.clientLocationAddress,
        State: client.clientLocationState,
        'Therapy Address': client.address,
        'Therapy State': client.state,
        Phone: client.phoneNumber,
        Email: account.email,
        Joined: new Date(account.createdAt).toLocaleDateString('en-US'),
      },
      ...(client.emergencyContactName && {
        'Emergency Contact': {
          Name: client.emergencyContactName,
          Phone: client.emergencyContactPhoneNumber,
          Relationship: client.emergencyContactRelationship,
        },
      }),
      ...(client.connectionSource && { 'Client Conneciton': connection }),
      'Client Insurance Details': insuranceLines(insurance),
    })
    await this.general.copy(text)
    // Comes after the wait, so a rejected copy passes to the caller and no success is announced.
    this.detailsCopiedCallback()
  }

  /** Of the details that were viewed last. */
  getClientInsuranceDetailsAsText(client?: PractitionerClient) {
    const insurance = this.clientInsuranceDetails
    // The client only has to be there; the name and the values come from the details loaded last.
    if (!client || !insurance) return ''
    return toMultilineText({
      'Client Insurance Details': {
        'Name:': `${insurance.firstName} ${insurance.lastName}`,
        ...insuranceLines(insurance),
        'Client Conneciton': insurance.clientConnection,
      },
    })
  }

  detailsCopiedCallback() {
    // The alert is not waited for, so the caller goes on while it is showing.
    void service(OverlayService).showAlert(t('COPY_CLIENT_DETAILS_SUCCESS'))
  }

  codeCopiedCallback(code: string) {
    // Ends the previous countdown. Otherwise a code copied at 0 would clear one copied at 1000
    // when its own time runs out at 1500, instead of 2500.
    this.stopShowing()
    this.codeCopied = code
    this.stopShowing = this.later(COPIED_SHOWS, () => this.dismissCopyConfirmation())
  }

  dismissCopyConfirmation() {
    this.codeCopied = undefined
  }

  private connectionOf({ connectionSource }: PractitionerClient) {
    // Null stands both for a client without a source and for a source that has no text in the
    // table.
    return connectionSource ? (this.connections[connectionSource] ?? null) : null
  }

  /** Without the server's answer, only what is known already. */
  private async loadInsurance(client: PractitionerClient) {
    const { id, firstName, lastName } = client.account
    const reply = await service(ClientRecordsService)
      .getInsuranceDetails(id)
      .catch(() => undefined)
    // A failed request and a reply without data both end as an empty object, which leaves the five
    // insurance fields undefined.
    const known: InsuranceDetails = reply?.data ?? {}
    // Takes the fields by name, so whatever else the reply holds is not kept with the details.
    const { carrierName: insuranceCarrierName, birthDate, gender, memberId, groupPolicyId } = known
    const clientConnection = this.connectionOf(client)
    const insurance = { insuranceCarrierName, birthDate, gender, memberId, groupPolicyId }
    // Stored and returned at once: the modal reads the field, while copying uses the returned
    // object.
    return (this.clientInsuranceDetails = { firstName, lastName, clientConnection, ...insurance })
  }
}

/**
 * Shared by both texts, so their insurance lines have the same labels and order. The loose
 * comparison catches undefined as well as null before usDate is called, while a birth date of 0 is
 * still formatted.
 */
const insuranceLines = (insurance: ClientInsuranceDetails) => ({
  'Date of Birth:': insurance.birthDate == null ? null : usDate(insurance.birthDate),
  'Gender:': insurance.gender,
  'Insurance Carrier:': insurance.insuranceCarrierName,
  'Member ID:': insurance.memberId,
  'Policy/Group Number:': insurance.groupPolicyId,
})

/*
 * Collects a member's whereabouts and emergency contact, posts them, and tells SessionStart
 * whether to go on. The fields begin with the draft for this session, and gaps are then filled
 * from the last answers while the form is already in use. Changes flow back into the draft until
 * the details are sent, the appointment proves to be canceled or its time is over. Since the form
 * can end during a request, the code looks at hasEnded before it shows a message or begins the
 * session.
 */
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { SessionStart } from '../../clientservices/careTeam/sessionStart.ts'
import { AccessibilityService } from '../../clientservices/core/accessibilityService.ts'
import { AuthHttp } from '../../clientservices/core/authHttp.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { reportUnlessHttp } from '../../clientservices/core/httpReply.ts'
import { sendFailure } from '../../clientservices/core/sendFailure.ts'
import { retrieveUserContext } from '../../clientservices/memberSession/retrieveUserContext.ts'
import type { AppointmentDetails, LastDetails } from '../../clientservices/sessions/appointmentDetails.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { ModalCtrl, type ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { shownUsPhone } from '../../helpers/usPhone.ts'
import { t, type TextKey } from '../../texts.ts'

export const ZIP_MASK = '#####'
/** Above every popup: leaving the form must reach the start that waits for it. */
const BACK = 401

/**
 * The two left out are not typed in as text; details() adds them when sending.
 */
export type Field = Exclude<keyof AppointmentDetails, 'appointmentId' | 'telemedicineServicesConsent'>

/** As the fields show them. */
type Entries = Record<Field, string>

/**
 * Gives drafts under names such as `details for session 7` the type of these fields, so get and
 * keep are checked against it.
 */
declare module '../../clientservices/core/drafts.ts' {
  interface DraftForms {
    [details: `details for session ${number}`]: Entries
  }
}

/**
 * Also the source of FIELDS. The Record type demands an entry for each field, so a new one cannot
 * be left out of the checks or the request.
 */
const REQUIRED: Record<Field, TextKey> = {
  address: 'ADDRESS_REQUIRED',
  city: 'ADDRESS_REQUIRED',
  state: 'STATE_REQUIRED',
  zipcode: 'ZIPCODE_REQUIRED',
  phoneNumber: 'PHONE_NUMBER_REQUIRED',
  emergencyContactName: 'EC_NAME_REQUIRED',
  emergencyContactPhoneNumber: 'EC_PHONE_NUMBER_REQUIRED',
  emergencyContactRelationship: 'EC_RELATIONSHIP_REQUIRED',
}
const FIELDS = Object.keys(REQUIRED) as Field[]

/** Fields that show more than their digits, which alone are sent. */
const PHONE = {
  pattern: /^\(\d{3}\) \d{3}-\d{4}$/,
  error: 'PHONE_NUMBER_PATTERN',
  show: shownUsPhone,
} as const
/**
 * An entry here does three things: its pattern checks the text, show formats the last answer, and
 * its presence makes details() strip all but the digits. A field whose letters matter must
 * therefore stay out. A known zip code of 53703-1234 is shown as 53703.
 */
const PATTERNS: Partial<Record<Field, { pattern: RegExp; error: TextKey; show(known: string): string }>> = {
  zipcode: { pattern: /^\d{5}$/, error: 'ZIPCODE_PATTERN', show: (known) => known.slice(0, 5) },
  phoneNumber: PHONE,
  emergencyContactPhoneNumber: PHONE,
}

/** Before a session, members say where they are and whom to call, and consent where they are asked to. */
export class TelehealthFormModalCtrl extends ModalCtrl {
  private readonly start = service(SessionStart)
  private readonly authHttp = service(AuthHttp)
  private readonly accessibility = service(AccessibilityService)
  private readonly general = service(GeneralService)
  private readonly drafts = service(Drafts)
  private readonly appointments = service(AppointmentsService)
  /**
   * Read once, so the form keeps to this appointment even if another becomes the current one. The
   * order of these fields matters: place needs the appointment, and data needs place and drafts.
   */
  private readonly appointment = this.appointments.getCurrentAppointment()
  private readonly place = `details for session ${this.appointment?.id ?? 0}` as const
  /**
   * The empty strings come first, so that each field is a string even without a draft, and a draft
   * overrides them.
   */
  readonly data: Entries = {
    ...(Object.fromEntries(FIELDS.map((field) => [field, ''])) as Entries),
    ...this.drafts.get(this.place),
  }
  hasConsented = false
  lastAddress = ''
  addressFieldFocused = false
  wasSubmitted = false
  isSending = false

  constructor(modalInstance: ModalInstance) {
    super(modalInstance)
    this.onBackButton(BACK, () => this.close())
    this.keepEntries()
    void this.loadLastDetails()
  }

  /** Whatever the member told the last time. */
  get consentNeeded() {
    return !!this.appointment?.appointmentConsent
  }

  get isCoaching() {
    return this.appointment?.appointmentType === 'COACHING'
  }

  /**
   * With a screen reader the offer does not depend on focus.
   */
  get offersLastAddress() {
    return !!this.lastAddress && (this.addressFieldFocused || this.accessibility.usingScreenReader)
  }

  /**
   * Empty text is reported as missing before any pattern is tried. A field without a pattern
   * accepts all other text, since undefined is not false. For the zip code, `5370` gives
   * ZIPCODE_PATTERN.
   */
  errorOf(field: Field): TextKey | undefined {
    const text = this.data[field]
    if (!text) return REQUIRED[field]
    const { pattern, error } = PATTERNS[field] ?? {}
    return pattern?.test(text) === false ? error : undefined
  }

  useLastAddress() {
    this.data.address = this.lastAddress
  }

  async submit() {
    // Set before the checks, so it also records an attempt that goes no further.
    this.wasSubmitted = true
    const isComplete = FIELDS.every((field) => !this.errorOf(field))
    // A second tap during a request does nothing. Consent counts only where the appointment asks
    // for it.
    if (this.isSending || !isComplete || (this.consentNeeded && !this.hasConsented)) return
    this.isSending = true
    try {
      await this.authHttp.post('/account/appointmentdetails', this.details(), { sets: this.place })
      // Comes before the look at hasEnded, because details that were sent need no draft even if
      // the form was closed.
      this.drafts.drop(this.place)
      // Closed meanwhile: the member has changed their mind, and may be telling of another session.
      if (!this.hasEnded) await this.start.closeTelehealthForm(true)
    } catch (error) {
      reportUnlessHttp(error, 'The details before a session could not be sent')
      // The user context is fetched again only after a refusal. Other failures keep the draft, so
      // the member can try again.
      const isGone = sendFailure(error) === 'refused' && (await this.isCanceled())
      if (isGone) this.drafts.drop(this.place)
      // The draft of a canceled session is dropped even if the form has ended, but nothing more is
      // shown then.
      if (this.hasEnded) return
      if (!isGone) return this.general.showToast(t('APPOINTMENT_DETAILS_FAILED'), false, 'bottom')
      this.close()
      void service(OverlayService).showAlert(t('APPOINTMENT_GONE'))
    } finally {
      // Runs after the early returns too, so a failed attempt does not block the next one.
      this.isSending = false
    }
  }

  close() {
    void this.start.closeTelehealthForm(false)
  }

  /** Until they are sent or the session is over, and only in memory: where somebody is must not stay on the phone. */
  private keepEntries() {
    if (!this.appointment) return
    // Copying reads each field, so a change to any of them is noticed, and the drafts receive a
    // copy and not the live fields.
    this.watch(
      () => ({ ...this.data }),
      (entries) => this.drafts.keep(this.place, entries, { isInMemory: true }),
    )
    // Negative when the session is already over, in which case the timer fires at once.
    const untilOver = this.appointments.closesAt(this.appointment) - Date.now()
    // Also when the form has been closed.
    setTimeout(() => this.drafts.drop(this.place), untilOver)
  }

  /** On another device, or by the practitioner. Its cards go with the new user context. */
  private async isCanceled() {
    // The lookup makes sense only after the refresh. If that fails, the appointment counts as
    // still there, and the member sees the ordinary failure.
    const isKnown = await retrieveUserContext()
    return isKnown && !this.appointments.getFullAppointmentObject(this.appointment!.id)
  }

  /**
   * `(608) 555-0123` is sent as `6085550123`. Consent is null where none was asked for, which
   * differs from a refusal.
   */
  private details(): AppointmentDetails {
    const sent = FIELDS.map((field) => {
      const text = this.data[field]
      return [field, PATTERNS[field] ? text.replace(/\D/g, '') : text]
    })
    return {
      appointmentId: this.appointment!.id,
      ...(Object.fromEntries(sent) as Entries),
      telemedicineServicesConsent: this.consentNeeded ? this.hasConsented : null,
    }
  }

  private async loadLastDetails() {
    try {
      const { data } = await this.authHttp.get<Partial<LastDetails> | undefined>(
        '/account/appointmentdetails/',
      )
      // The address is taken out because it is only offered, through lastAddress, and not filled
      // in.
      const { address, privacyPolicy, ...last } = data ?? {}
      this.lastAddress = address ?? ''
      // Sets consent but never clears it, so a box ticked while loading stays ticked.
      if (privacyPolicy) this.hasConsented = true
      for (const field of FIELDS) {
        // What the member has typed meanwhile stays.
        if (field === 'address' || this.data[field]) continue
        const text = last[field] ?? ''
        this.data[field] = PATTERNS[field]?.show(text) ?? text
      }
    } catch (error) {
      reportUnlessHttp(error, 'The last details before a session could not be read')
      if (!this.hasEnded) this.general.showToast(t('GET_PAST_RESPONSES_FAILED'), false, 'bottom')
    }
  }
}

/*
 * Holds the appointment form from opening to the answer of the server. `newAppointment` and
 * `updateAppointment` build the `editAppointment` that is then changed in place, while the program
 * types load beside it; a type that comes late is written only if that object is still the current
 * one. Saving checks the program and the times, then sends a new appointment, a change or an
 * exception to a series. Success shows the confirmation and broadcasts events, failure frees the
 * form for another try. The chosen client is shared with the host's `clients`, so opening a new
 * form and closing reset it there too.
 */
import { AccountService } from '../../clientservices/account/accountService.ts'
import type { HttpFailure } from '../../clientservices/core/httpReply.ts'
import { isStale } from '../../clientservices/core/httpReply.ts'
import type { PractitionerClient } from '../../clientservices/practitioners/client.ts'
import { ClientRecordsService } from '../../clientservices/practitioners/clientRecordsService.ts'
import type {
  EditedAppointment,
  PracticeAppointment,
} from '../../clientservices/practitioners/practiceAppointment.ts'
import { PracticeAppointmentsService } from '../../clientservices/practitioners/practiceAppointmentsService.ts'
import {
  inviteClient,
  newAppointmentOf,
  settleTimes,
} from '../../clientservices/practitioners/sentAppointment.ts'
import {
  roundUpToNearestFiveMinutes,
  setRecurringPeriod,
  type SeriesLength,
} from '../../clientservices/practitioners/series.ts'
import { Controller } from '../../foundation/controller.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { zoneAbbreviation } from '../../helpers/dates.ts'
import { t, type TextKey } from '../../texts.ts'
import type { ClientsCtrl } from './clientsCtrl.ts'
import { ProgramTypesCtrl } from './programTypesCtrl.ts'

/**
 * Merged into the app's own list of events, so that `broadcast` accepts these names and checks
 * what is sent with them.
 */
declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:refreshCalendar': undefined
    'event:appointmentCancelled': { appointment: PracticeAppointment; repeating?: boolean | undefined }
  }
}

const MINUTE = 60_000
/**
 * The length a series gets when an interval is set but no fitting length is.
 */
const USUAL_WEEKS = 8

interface Clinician {
  id: number
  practitionerId?: number
  fullName?: string
  name?: string
}

/** The screen that shows the form. */
export interface AppointmentFormHost {
  readonly clients: ClientsCtrl
  /** Whose screen it is, if it is one practitioner's. */
  readonly practitionerId?: number
  /** The lengths that a series can have; the first is for blocked time. */
  readonly recurringPeriodEnd: SeriesLength[]
  openEditAppointmentModal(): void
  closeEditAppointmentModal(): Promise<unknown>
  goToClient(clientId: number): void
  joinSession(session: { clientId: number; appointmentId: number; startSession: true }): void
}

/** Plans a session, a series of them or blocked time, and changes it later. */
export class AppointmentFormCtrl extends Controller {
  private readonly account = service(AccountService)
  private readonly appointments = service(PracticeAppointmentsService)
  private readonly host: AppointmentFormHost
  readonly programs = this.part(ProgramTypesCtrl)

  /** Every five minutes up to two hours. */
  readonly DURATIONS = Array.from({ length: 22 }, (_, index) => {
    // The first index gives 15, the last one, 21, gives 120.
    const value = 15 + 5 * index
    return { value, label: `${value} Minutes` }
  })
  readonly newClientRibbon = t('FIND_NEW_CLIENTS_RIBBON')

  /**
   * Also serves as a mark of identity: work that had to wait compares its own reference with this
   * field to learn whether the form has moved on to another appointment.
   */
  editAppointment?: EditedAppointment
  /** As it was opened. */
  private loaded?: EditedAppointment
  /** As it stood when its program type had come, as text. */
  private unchanged?: string | undefined
  minDate = new Date()
  isOpen = false
  reschedule = false
  comingFromUpdate = false
  actAsPractitioner = false
  activeTab?: string | undefined
  client?: PractitionerClient | undefined
  selectedClinician?: Clinician | undefined
  clinicians: Clinician[] = []
  showClientDropdown = false
  shouldShowEmptyClientTypeAhead = false
  showTeletherapyExplainer = false
  /**
   * Stays set after a success, so that the same form cannot be sent twice. Only a failure or
   * closing the form clears it.
   */
  appointmentRequestSent = false
  appointmentModalErrorMsg = ''
  appointmentErrorFieldMessages: { programType?: TextKey; programTypeDetail?: TextKey } = {}
  showAppointmentConfirmation = false

  constructor(host: AppointmentFormHost) {
    super()
    this.host = host
    // Follows the type wherever it is changed, in the view or by the choice of a client. Without
    // an appointment there is nothing to follow.
    this.watch(
      () => this.editAppointment?.appointmentType,
      (type) => type && this.followType(type === 'BLOCKED'),
    )
  }

  get appointmentModalError() {
    return this.appointmentModalErrorMsg !== ''
  }

  /** The sessions of the chosen kind of care. */
  get modifiedAppointmentTypes() {
    const details = this.editAppointment?.programType?.programTypeDetails ?? []
    return details.map(({ id, carePath, appointmentType, duration, internalTime }) => {
      // A session of 50 minutes with an `internalTime` of 10 ends in `50 min (+10 min)`; with 0
      // the addition is left out.
      const extra = internalTime > 0 ? ` (+${internalTime} min)` : ''
      const label = `${[carePath.name, appointmentType.name, `${duration} min`].join(', ')}${extra}`
      return { id, duration, internalTime, label }
    })
  }

  async newAppointment(
    startTimeSelection?: Date,
    client?: PractitionerClient,
    activeTab?: string,
    clientsByOrganization?: PractitionerClient[],
    selectedClinician?: Clinician,
    actAsPractitioner = false,
  ) {
    // Must come first: it empties the tab, the client and the clinician, which the next steps
    // fill.
    this.reset()
    Object.assign(this, { activeTab, actAsPractitioner })
    // Not awaited, so slow program types do not hold up the form. The default is chosen only after
    // the fetch, and by then `editAppointment` below has been set.
    void this.loadPrograms()
    if (selectedClinician)
      this.takeClinician({ ...selectedClinician, name: selectedClinician.fullName! }, client)

    const startTime = startTimeSelection ?? roundUpToNearestFiveMinutes(Date.now())
    // Five minutes back, so that a start which has only just passed is still within the limit.
    this.minDate = new Date(Date.now() - 5 * MINUTE)
    this.editAppointment = {
      startTime,
      endTime: new Date(startTime.getTime() + 60 * MINUTE),
      duration: '60',
      intervalDays: 0,
      recurringPeriodEnd: null,
      reason: null,
      set: false,
      tz: zoneAbbreviation(),
      appointmentType: 'TELETHERAPY',
    }
    // Needs `editAppointment`, as it writes the client and the type of appointment into it.
    if (client) this.takeClient(client, clientsByOrganization)
    await this.loadClinicians(activeTab)
    this.open()
  }

  async updateAppointment(
    appointment: PracticeAppointment,
    reschedule = false,
    overrideCancel = false,
    selectedClinician?: Clinician,
    selectedClient?: PractitionerClient,
    actAsPractitioner = false,
  ) {
    // There is no `reset` here: a client or clinician that is not given stays as it was.
    Object.assign(this, { actAsPractitioner, reschedule, comingFromUpdate: true })
    void this.loadPrograms()
    if (selectedClinician) this.selectedClinician = selectedClinician
    if (selectedClient) this.client = this.host.clients.typeAheadSelectedClient = selectedClient
    this.clearErrors()
    this.showTeletherapyExplainer = false

    const startTime = new Date(appointment.startTime)
    // An appointment from yesterday keeps its own start as the limit, while for one of tomorrow
    // the limit is five minutes ago. Otherwise an old appointment would lie before its own
    // earliest date.
    this.minDate = new Date(Math.min(startTime.getTime(), Date.now() - 5 * MINUTE))
    this.loaded = { ...appointment }
    // `exceptionTime` is a date of its own, so it still holds the original start after `startTime`
    // was moved.
    this.editAppointment = {
      ...appointment,
      startTime,
      exceptionTime: new Date(startTime),
      endTime: new Date(appointment.endTime ?? startTime),
      disallowCancel: overrideCancel,
      duration: String(appointment.duration),
      tz: zoneAbbreviation(),
    }
    const { recurringPeriodEnd } = this.host
    setRecurringPeriod(recurringPeriodEnd, appointment.intervalDays ?? 0)
    // Compared as text, so that 8 and '8' count as the same length.
    const own = recurringPeriodEnd.find(
      ({ value }) => String(value) === String(appointment.recurringPeriodEnd),
    )
    // Done after `setRecurringPeriod`, so the length that the appointment already has stays on
    // offer whatever its interval allows.
    if (own) own.shouldDisplay = true
    // Taken before the form is shown. `loadProgramOf` builds its comparison from this copy and not
    // from the object being edited.
    const opened = { ...this.editAppointment }
    this.open()
    if (appointment.programTypeId) await this.loadProgramOf(this.editAppointment, opened)
  }

  /** Keeps the length of the series in step with its interval. */
  setRecurrencePeriod() {
    const edited = this.editAppointment!
    const interval = Number(edited.intervalDays)
    // An interval of 0 means no series and so no length. With 7, a missing length becomes 8, and a
    // length of 4 is kept for now.
    edited.recurringPeriodEnd = interval === 0 ? null : (edited.recurringPeriodEnd ?? USUAL_WEEKS)
    const { recurringPeriodEnd: lengths } = this.host
    const own = lengths.find(({ value }) => String(value) === String(edited.recurringPeriodEnd))
    setRecurringPeriod(lengths, interval)
    // Read only now, when `setRecurringPeriod` has settled which lengths suit the interval. A
    // length that is no longer offered gives way to the usual one.
    if (interval !== 0 && !own?.shouldDisplay) edited.recurringPeriodEnd = USUAL_WEEKS
  }

  async setDefaultProgramDetail() {
    const edited = this.editAppointment
    // A loaded appointment has its `programTypeId` before the type itself has come, so the default
    // must not take that place.
    if (!edited || edited.programType || edited.programTypeId) return
    const usual = await this.programs.getDefault()
    // Asked again after the wait, as the form may hold another appointment by now, or a type may
    // have been chosen.
    if (edited !== this.editAppointment || edited.programType) return
    // The type may have turned to `BLOCKED` during the wait, and blocked time has no program.
    edited.programType = edited.appointmentType === 'BLOCKED' ? null : usual
  }

  clearProgramDetails() {
    Object.assign(this.editAppointment!, { programType: null, programTypeDetail: null })
  }

  /** The one whom the member chose in the form's own list. */
  clientSelected() {
    this.showTeletherapyExplainer = false
    this.showClientDropdown = true
    const edited = this.editAppointment!
    this.client = this.host.clients.clients.find(({ account }) => account.id === edited.clientId)
    this.host.clients.typeAheadSelectedClient = this.client ?? null
    // Any other status leaves the type of appointment as it is.
    if (this.client?.status === 'INVITED') edited.appointmentType = 'IN_PERSON'
    if (this.client?.status === 'CONNECTED') edited.appointmentType = 'TELETHERAPY'
  }

  /** Video is for those who have the app. */
  checkExplainerStatus() {
    this.showTeletherapyExplainer = !!this.chosenClient && this.chosenClient.status !== 'CONNECTED'
    if (this.showTeletherapyExplainer) this.editAppointment!.appointmentType = 'IN_PERSON'
  }

  getPractitionerId() {
    const { selectedClinician, chosenClient, host, account } = this
    const own = () =>
      account.isPractitioner() || account.isAnyCoach() ? account.getAccountUser().practitioner?.id : undefined
    // From the most specific to the most general: the chosen clinician, the client's practitioner,
    // the owner of the screen, and last the signed-in user, who counts only as practitioner or
    // coach. It can be undefined.
    return (
      selectedClinician?.practitionerId ??
      selectedClinician?.id ??
      chosenClient?.practitioner?.practitionerId ??
      host.practitionerId ??
      own()
    )
  }

  async saveAppointment(updateExisting = false, successCallback?: () => void) {
    this.clearErrors()
    const edited = this.editAppointment!
    // `unchanged` is undefined for a new appointment, so only a loaded one can be held back as
    // unchanged.
    if (this.appointmentRequestSent || JSON.stringify(edited) === this.unchanged) return
    // The program is checked first; while it is missing, the times are not looked at and only its
    // message shows.
    if (!this.hasProgram(edited) || !this.prepare(edited)) return
    if (!updateExisting)
      return this.send(this.appointments.createNewAppointment(this.newOne(edited)), successCallback)

    // Derived from the interval, which may be text: '7' makes a series, '0' a single appointment.
    edited.repeating = Number(edited.intervalDays) > 0
    inviteClient(edited, this.host.clients.typeAheadSelectedClient)
    // A series that became a single appointment: only this instance leaves it.
    if (this.loaded?.repeating && !edited.repeating) {
      edited.changeAppointment ??= false
      return this.replaceInstance(edited)
    }
    await this.send(this.appointments.editAppointment(edited))
  }

  async rescheduleRecurringAppointment() {
    this.clearErrors()
    const edited = this.editAppointment!
    // The change is meant for the whole series, so it goes the ordinary way.
    if (edited.changeAppointment) return this.saveAppointment(true)
    // The series' values are put back as they were loaded, so that an interval changed in the form
    // does not go along with the one instance.
    const { repeating, intervalDays, recurringPeriodEnd } = this.loaded!
    Object.assign(edited, { repeating, intervalDays, recurringPeriodEnd })
    if (this.appointmentRequestSent || !this.prepare(edited)) return
    inviteClient(edited, this.host.clients.typeAheadSelectedClient)
    await this.replaceInstance(edited)
  }

  async closeEditAppointmentModal() {
    this.clearErrors()
    await this.host.closeEditAppointmentModal()
    // Only after the host has closed the modal. `isOpen` must fall, because `editAppointment`
    // itself stays, and a save that is answered later would otherwise still raise the
    // confirmation.
    this.isOpen = this.appointmentRequestSent = false
    this.clinicians = []
    this.reset()
    broadcast('event:refreshCalendar')
    this.showAppointmentConfirmation = false
  }

  async clickToJoin(clientId: number) {
    // Read before the wait, during which another appointment could be opened.
    const appointmentId = this.editAppointment!.id!
    await this.closeEditAppointmentModal()
    this.host.joinSession({ clientId, appointmentId, startSession: true })
  }

  viewClient(clientId: number) {
    this.host.goToClient(clientId)
    return this.closeEditAppointmentModal()
  }

  clearErrors() {
    this.appointmentModalErrorMsg = ''
    this.appointmentErrorFieldMessages = {}
  }

  private get chosenClient() {
    // The choice in the type-ahead comes before the client with whom the form was opened.
    return this.host.clients.typeAheadSelectedClient ?? this.client
  }

  private open() {
    // `newAppointment` may wait for the clinicians before it gets here, and the controller can
    // have ended by then.
    if (this.hasEnded) return
    this.isOpen = true
    this.host.openEditAppointmentModal()
  }

  /**
   * Leaves `editAppointment`, `isOpen` and `appointmentRequestSent` alone: a new form replaces the
   * first, and closing lowers the other two.
   */
  private reset() {
    this.clearErrors()
    this.comingFromUpdate = this.reschedule = false
    this.showTeletherapyExplainer = this.showClientDropdown = this.shouldShowEmptyClientTypeAhead = false
    this.client = this.activeTab = this.selectedClinician = this.loaded = this.unchanged = undefined
    this.host.clients.typeAheadSelectedClient = null
    this.host.clients.typeAheadClientsData = []
    this.programs.clear()
  }

  private followType(isBlocked: boolean) {
    const [first] = this.host.recurringPeriodEnd
    if (first) first.shouldDisplay = isBlocked
    // Blocked time drops its program at once. Any other type asks for the default again, which
    // gives way to a program that is already there.
    if (isBlocked) this.editAppointment!.programType = null
    else void this.setDefaultProgramDetail()
  }

  private async loadPrograms() {
    await this.programs.fetchProgramTypes()
    await this.setDefaultProgramDetail()
  }

  /** What was changed before it came is a change all the same. */
  private async loadProgramOf(edited: EditedAppointment, opened: EditedAppointment) {
    const programType = await this.programs.getById(edited.programTypeId!)
    // The answer belongs to the appointment for which it was asked; if another one is open by now,
    // it is dropped.
    if (edited !== this.editAppointment) return
    const details = programType?.programTypeDetails
    const programTypeDetail = details?.find(({ id }) => id === edited.programTypeDetailId) ?? null
    Object.assign(edited, { programType, programTypeDetail })
    // Compared as text, so the order of the keys counts. `opened` was copied from `edited`, and
    // both get the same two keys in the same order, so an untouched form gives the same text.
    this.unchanged = JSON.stringify({ ...opened, programType, programTypeDetail })
  }

  private takeClinician(clinician: Clinician, client?: PractitionerClient) {
    this.selectedClinician = clinician
    this.clinicians = [clinician]
    // A scheduler who has not named a client yet is to see the empty search.
    this.shouldShowEmptyClientTypeAhead = this.account.isClinicianScheduler() && !client
  }

  private takeClient(given: PractitionerClient, byOrganization?: PractitionerClient[]) {
    // A client without an `id` is recognised by the account instead.
    const listed = (byOrganization ?? this.host.clients.clients).find((client) =>
      given.id ? client.id === given.id : client.accountId === given.accountId,
    )
    // From an organization's list the given client is used as it is; otherwise the host's own
    // record is preferred, if there is one.
    const client = byOrganization ? given : (listed ?? given)
    const { firstName, lastName } = client.account
    client.fullName ??= `${firstName} ${lastName}`
    this.client = client
    this.host.clients.typeAheadSelectedClient = given
    this.editAppointment!.client = given
    this.editAppointment!.appointmentType = client.status === 'CONNECTED' ? 'TELETHERAPY' : 'IN_PERSON'
  }

  /** A scheduler chooses for whom the session is. */
  private async loadClinicians(activeTab?: string) {
    const client = this.chosenClient
    // Asked only when a scheduler opens the form from a tab with a client and without a clinician.
    // In all other cases the form opens without this request.
    if (!activeTab || !client || !this.account.isClinicianScheduler() || this.selectedClinician) return
    const found = await service(ClientRecordsService)
      .getCliniciansByClient(client.account.id)
      .catch(() => undefined)
    // A failed request counts as an empty list, so the form still opens, with no clinician
    // selected.
    this.clinicians = (found?.data ?? []).map((one) => ({ ...one, name: `${one.title} ${one.name}` }))
    this.selectedClinician = this.clinicians[0]
  }

  private hasProgram({ appointmentType, programType, programTypeDetail }: EditedAppointment) {
    // Where there are no program types there is nothing to choose, and blocked time needs none.
    if (this.programs.programTypes.length === 0 || appointmentType === 'BLOCKED') return true
    if (!programType) this.appointmentErrorFieldMessages = { programType: 'APPOINTMENT_PROGRAM_TYPE_ERROR' }
    else if (!programTypeDetail)
      this.appointmentErrorFieldMessages = { programTypeDetail: 'APPOINTMENT_PROGRAM_DETAIL_TYPE_ERROR' }
    return !!programType && !!programTypeDetail
  }

  /** Answers whether it can be sent. */
  private prepare(edited: EditedAppointment) {
    const isRight = settleTimes(edited)
    if (!isRight) this.appointmentModalErrorMsg = t('START_TIME_MUST_BE_BEFORE_END_TIME')
    return isRight
  }

  private newOne(edited: EditedAppointment) {
    const found = this.host.clients.typeAheadSelectedClient
    return newAppointmentOf(edited, {
      hostId: this.getPractitionerId(),
      creatorId: this.host.practitionerId,
      clientAccountId: this.chosenClient?.account.id ?? edited.clientId,
      clientName: (this.client ?? found)?.fullName ?? '',
    })
  }

  /**
   * The request is already under way when it is handed over. The flag is set before the first
   * wait, so a second click finds it.
   */
  private async send(request: Promise<unknown>, successCallback?: () => void) {
    const edited = this.editAppointment!
    this.appointmentRequestSent = true
    try {
      await request
    } catch (error) {
      return this.tell(error as HttpFailure)
    }
    successCallback?.()
    this.confirm(edited)
    broadcast('event:appointmentsUpdated')
    broadcast('event:reloadActiveStatusClients')
  }

  private async replaceInstance(edited: EditedAppointment) {
    this.appointmentRequestSent = true
    try {
      await this.appointments.createAppointmentException(edited, true)
    } catch (error) {
      return this.tell(error as HttpFailure)
    }
    this.confirm(edited)
    // The same event as for a cancellation, since the instance has left its old place in the
    // series. `repeating` is missing, as the series itself goes on.
    broadcast('event:appointmentCancelled', { appointment: edited })
    broadcast('event:reloadActiveStatusClients')
    void this.host.clients.refreshClients()
  }

  /** Meanwhile the form may have been closed, or opened for another one. */
  private confirm(edited: EditedAppointment) {
    // Both conditions are needed: a closed form still holds its last appointment, and an open one
    // may hold a different one.
    this.showAppointmentConfirmation = this.isOpen && edited === this.editAppointment
  }

  private tell(error: HttpFailure) {
    this.appointmentRequestSent = false
    // A stale failure shows no message. Otherwise the server's own words come before the general
    // text.
    if (!isStale(error)) this.appointmentModalErrorMsg = error.data?.message ?? t('APPOINTMENT_SAVE_ERROR')
  }
}

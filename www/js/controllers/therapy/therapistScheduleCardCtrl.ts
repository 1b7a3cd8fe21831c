import { LocaleService } from '../../clientservices/account/localeService.ts'
import type { Appointment, Practitioner } from '../../clientservices/careTeam/careTeam.ts'
import { CareTeamService } from '../../clientservices/careTeam/careTeamService.ts'
import { PractitionerService } from '../../clientservices/careTeam/practitionerService.ts'
import {
  ProgramTypeConfigurationService,
  type DefaultProgramType,
  type UserCarePath,
} from '../../clientservices/careTeam/programTypeConfigurationService.ts'
import { requireNetwork } from '../../clientservices/core/requireNetwork.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { lengthAndProgram } from '../../clientservices/therapy/appointmentTerms.ts'
import { BookingService } from '../../clientservices/therapy/bookingService.ts'
import { appointmentSuccessModal, type ScheduleTab } from '../../clientservices/therapy/modals.ts'
import type { ClinicianOpenSlots } from '../../clientservices/therapy/openings.ts'
import { TherapyProductService } from '../../clientservices/therapy/therapyProductService.ts'
import { TherapyService } from '../../clientservices/therapy/therapyService.ts'
import { Controller } from '../../foundation/controller.ts'
import { service } from '../../foundation/reactive.ts'
import { formatDate } from '../../helpers/dates.ts'
import { escapeMarkup } from '../../helpers/escapeMarkup.ts'
import { t } from '../../texts.ts'

export interface ScheduleCardOptions {
  practitioner: Practitioner
  /** The member has just met this coach, and books a first talk. */
  isCoach?: boolean
  /** To be moved to another time. */
  appointment?: Appointment | undefined
  tab?: ScheduleTab | undefined
  upgradeMethod?: string | undefined
  /** Offers the member to leave them. */
  disconnect?: (practitioner: Practitioner) => void
}

const ABOUT = { id: 'about-tab', title: 'ABOUT_ME' } as const
const SCHEDULE = { id: 'schedule-tab', title: 'SCHEDULE_ME' } as const
type Tab = typeof ABOUT | typeof SCHEDULE

const linkTo = (scheme: 'tel' | 'mailto', address: string) =>
  `<a href="${scheme}:${escapeMarkup(address)}">${escapeMarkup(address)}</a>`

/** One therapist or coach: who they are, and the times that they have free. Books one of these. */
export class TherapistScheduleCardCtrl extends Controller {
  private readonly booking = service(BookingService)
  private readonly careTeam = service(CareTeamService)
  private readonly locale = service(LocaleService)
  private readonly overlays = service(OverlayService)
  private readonly products = service(TherapyProductService)
  private readonly programs = service(ProgramTypeConfigurationService)

  readonly practitioner: Practitioner
  readonly isCoach: boolean
  readonly appointment?: Appointment | undefined
  private readonly upgradeMethod?: string | undefined
  readonly disconnect?: ((practitioner: Practitioner) => void) | undefined
  /** As it was when the card opened: a booking connects them. */
  readonly isConnected: boolean
  /** When the appointment that is being moved begins, written as the server writes openings. */
  readonly editTimeSlot?: string

  private wantedTab: ScheduleTab
  isSchedulingAllowed = false
  private hasStarted = false
  defaultOrgProgramType?: DefaultProgramType
  userCarePath?: UserCarePath
  /** In minutes: what the openings have room for. */
  appointmentDuration?: number

  timeSlots: string[] = []
  selectedTimeSlot?: string
  accountStatus?: ClinicianOpenSlots['accountStatus']
  organizationContact?: ClinicianOpenSlots['contact']
  isLoadingTimeSlots = false
  hasLoadingFailed = false
  isBooking = false
  private loads = 0

  constructor({
    practitioner,
    isCoach = false,
    appointment,
    tab,
    upgradeMethod,
    disconnect,
  }: ScheduleCardOptions) {
    super()
    this.practitioner = practitioner
    this.isCoach = isCoach
    this.appointment = appointment
    this.upgradeMethod = upgradeMethod
    this.disconnect = disconnect
    this.wantedTab = tab ?? ABOUT.id
    this.isConnected = this.careTeam.isUserConnected(practitioner)
    if (appointment) {
      this.editTimeSlot = new Date(appointment.startTime).toISOString()
      this.selectedTimeSlot = this.editTimeSlot
    }
    this.watch(
      () => this.activeTab.id,
      (id) => id === SCHEDULE.id && void this.loadTimeSlots(),
    )
    this.on('event:appResumed', () => {
      if (this.activeTab.id === SCHEDULE.id && !this.isBooking) void this.reloadTimeSlots()
    })
    void this.start()
  }

  /** What shows first is not known before. */
  get isStarting() {
    return !this.hasStarted && this.wantedTab === SCHEDULE.id
  }

  /** Who looks after the member already tells them when to come, unless the organisation leaves it to members. */
  readonly tabs: readonly Tab[] = this.derived(() => {
    const isLeftToMember =
      !this.isConnected || this.appointment || this.practitioner.organization?.additionalSelfScheduling
    return this.isSchedulingAllowed && isLeftToMember ? [ABOUT, SCHEDULE] : [ABOUT]
  })

  /** The times also show where no tab leads to them: a new coach is booked so. */
  readonly activeTab: Tab = this.derived(() =>
    this.wantedTab === SCHEDULE.id && this.isSchedulingAllowed ? SCHEDULE : ABOUT,
  )

  onTabClicked({ id }: Tab) {
    this.wantedTab = id
  }

  onViewAppointmentsClicked() {
    this.wantedTab = SCHEDULE.id
  }

  get canViewAppointments() {
    return !this.isConnected && this.activeTab.id === ABOUT.id && this.isSchedulingAllowed
  }

  get isLookingForTherapist() {
    return this.careTeam.isLookingForTherapist()
  }

  /** Without any, the page has no foot. What is booked can be canceled whatever else is free. */
  get hasActions() {
    const hasTimes = this.timeSlots.length > 0 || !!this.appointment
    return this.canViewAppointments || (this.activeTab.id === SCHEDULE.id && hasTimes)
  }

  get canBeLeft() {
    return this.isConnected && !this.appointment && !!this.disconnect
  }

  get languagesNames() {
    return (this.practitioner.languages ?? []).map(({ language }) => language).sort()
  }

  get specialtiesNames() {
    return (this.practitioner.specialties ?? []).map(({ specialty }) => specialty).sort()
  }

  /** The kind and length of session that the member has been given. */
  get durationLabel() {
    if (!this.userCarePath || this.appointment || this.accountStatus?.blocked) return undefined
    const { appointmentType, duration } = this.userCarePath
    const minutes = `${duration} ${t('MINUTES', { count: duration })}`
    return [appointmentType.displayName[this.locale.getUpperCaseLocale()], minutes]
      .filter(Boolean)
      .join(' - ')
  }

  getTranslatedUserCarePathDescription() {
    return this.userCarePath?.appointmentType.description?.[this.locale.getUpperCaseLocale()]
  }

  getBlockedReason() {
    const reason = this.accountStatus?.reason
    return reason?.[this.locale.getUpperCaseLocale()] ?? reason?.EN
  }

  getBlockedReleaseDate() {
    const end = this.accountStatus?.endDate
    return end && formatDate(Number(end), 'DAY')
  }

  /** Who finds a time where none is free, as markup. */
  get contactText() {
    const { phone: number, email: address } = this.organizationContact ?? {}
    const phone = number ? linkTo('tel', number) : ''
    const email = address ? linkTo('mailto', address) : ''
    if (phone && email) return t('THERAPIST_CONTACT_EMAIL_AND_PHONE', { phone, email })
    if (phone) return t('THERAPIST_CONTACT_PHONE', { phone })
    return email && t('THERAPIST_CONTACT_EMAIL', { email })
  }

  get canBook() {
    return !!this.selectedTimeSlot && this.selectedTimeSlot !== this.editTimeSlot && !this.isBooking
  }

  /** Renews the list. A time that is no longer free is no longer chosen. */
  async reloadTimeSlots() {
    await this.loadTimeSlots()
    if (this.selectedTimeSlot && !this.timeSlots.includes(this.selectedTimeSlot))
      this.selectedTimeSlot = undefined
  }

  async makeAppointment() {
    if (!this.canBook || !requireNetwork('GENERIC_OFFLINE_ERROR')) return
    this.isBooking = true
    const terms = {
      practitionerId: this.practitioner.id,
      startTime: this.selectedTimeSlot!,
      ...lengthAndProgram(this),
    }
    const startTime = await this.booking.makeAppointment(terms, this.upgradeMethod)
    this.isBooking = false
    if (startTime) await this.showAppointmentSuccessModal(startTime)
    await this.reloadTimeSlots()
  }

  private async showAppointmentSuccessModal(startTime: string) {
    await service(PractitionerService).closeCoachSelfScheduleModal()
    const close = () => void this.closeAppointmentSuccessModal()
    await appointmentSuccessModal.show({ practitioner: this.practitioner, startTime, close })
  }

  private async closeAppointmentSuccessModal() {
    // The way to a therapist ends where it has begun.
    const hasLookedForThem = service(TherapyService).upgradeModalOpened
    await this.overlays.closeAllModals()
    if (!this.isConnected && !hasLookedForThem)
      void service(RouterService).go('app.home', {}, { replace: true })
  }

  private async start() {
    const organizationId = this.practitioner.organization?.id
    const findsCarePath = this.isConnected && !this.isCoach
    const [program, carePath] = await Promise.allSettled([
      this.programs.getDefaultOrgProgramType(organizationId, this.isCoach),
      findsCarePath ? this.programs.getUserProgramTypeByOrg(organizationId) : undefined,
    ])
    if (program.status === 'fulfilled') this.defaultOrgProgramType = program.value
    if (carePath.status === 'fulfilled') this.userCarePath = carePath.value
    this.appointmentDuration = this.lengthToFind()
    // Who has not been given any sessions there has none to book.
    this.isSchedulingAllowed =
      !findsCarePath || !!this.appointment || !!this.userCarePath || carePath.status === 'rejected'
    this.hasStarted = true
  }

  private lengthToFind() {
    if (this.appointment) return this.appointment.duration + (this.appointment.internalDuration ?? 0)
    if (this.userCarePath) return this.userCarePath.duration + this.userCarePath.internalTime
    if (this.isConnected && !this.isCoach) return undefined
    return (
      this.defaultOrgProgramType &&
      this.defaultOrgProgramType.duration + this.defaultOrgProgramType.internalDuration
    )
  }

  private async loadTimeSlots() {
    const load = ++this.loads
    this.isLoadingTimeSlots = true
    this.hasLoadingFailed = false
    try {
      const { selfSchedulingStatus, id } = this.appointment ?? {}
      const found = await this.products.getClinicianAppointmentOpenSlots(
        this.practitioner.id,
        this.appointmentDuration,
        selfSchedulingStatus,
        id,
      )
      if (load !== this.loads) return
      this.accountStatus = found.accountStatus
      this.organizationContact = found.contact
      const own = this.editTimeSlot ? [this.editTimeSlot] : []
      this.timeSlots = [...new Set([...(found.openSlots ?? []), ...own])]
    } catch {
      // Those that were free before may still be.
      if (load === this.loads) this.hasLoadingFailed = true
    }
    if (load === this.loads) this.isLoadingTimeSlots = false
  }
}

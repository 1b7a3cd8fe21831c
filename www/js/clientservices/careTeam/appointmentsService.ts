import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { OpenModal } from '../../overlays/modalStack.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { notAvailable } from '../core/notAvailable.ts'
import { FeedService } from '../home/feedService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Appointment, AppointmentContext } from './careTeam.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:appointmentDetailsSucceeded': undefined
  }
}

const MINUTE = 60 * 1000
const OPENS_BEFORE = 10 * MINUTE
/** How long after its end an appointment can still be joined. */
const CLOSES_AFTER = {
  TELETHERAPY: 15 * MINUTE,
  COACHING: 15 * MINUTE,
  GROUP_SESSION: 0,
  IN_PERSON: undefined,
}

/** What the member has booked. */
export class AppointmentsService extends MemberService {
  private readonly authHttp = service(AuthHttp)

  appointmentContext: AppointmentContext = this.held('appointmentContext', () => ({}))
  /** The appointment that is being started. */
  currentAppointment?: Appointment = this.held('currentAppointment', () => undefined)
  /** The room of the video call that is on. */
  activeTelehealthRoomId?: string
  /** The form that comes before it. */
  telehealthForm?: OpenModal<unknown>

  protected override readonly contextParts: ContextParts = {
    appointmentContext: { form: {}, take: (context) => this.setAppointmentContext(context) },
  }

  setAppointmentContext(context?: AppointmentContext) {
    this.appointmentContext = context ?? {}
  }

  getAppointmentContext() {
    return this.appointmentContext
  }

  /**
   * Starts it from any card that shows it, by way of the agreements, the form before the session and a
   * questionnaire that is due.
   */
  tappedAppointment(appointment: Appointment): Promise<void>
  tappedAppointment() {
    return notAvailable()
  }

  /** It can be joined now. */
  canStartAppointment({ appointmentType, startTime, duration }: Appointment) {
    const closesAfter = CLOSES_AFTER[appointmentType]
    if (closesAfter === undefined || plainStore.get('isActiveTelehealthSession')) return false
    const untilStart = startTime - Date.now()
    return untilStart <= OPENS_BEFORE && untilStart + duration * MINUTE + closesAfter >= 0
  }

  /** The feed's copy names the room, that of the appointment context the practitioner. */
  getFullAppointmentObject(id: number): Appointment | null {
    const inFeed = service(FeedService)
      .getAllItemsOfType('appointment')
      .find(({ appointment }) => appointment?.id === id)?.appointment
    const booked = this.appointmentContext.appointments?.find((appointment) => appointment.id === id)
    if (!inFeed || !booked) return inFeed ?? booked ?? null
    const given = Object.entries(inFeed).filter(([, value]) => value !== null && value !== undefined)
    return { ...booked, ...Object.fromEntries(given) }
  }

  /** Opens the video session. Rejects when it cannot begin. */
  startAppointment(appointment: Appointment): Promise<void>
  startAppointment() {
    return notAvailable()
  }

  getCurrentAppointment() {
    return this.currentAppointment
  }

  getVideoToken(appointmentId: number) {
    return this.authHttp.get<{ token: string }>(`/video/token/${appointmentId}`)
  }

  /** Asks for what the practitioner has to know. Fulfilled when the member has told it. */
  openAppointmentDetailsModal(): Promise<void> {
    return notAvailable()
  }

  /** True when the server has the member's details: the appointment then begins. */
  async closeTelehealthForm(isDone = false) {
    if (this.telehealthForm) await service(OverlayService).modal.close(this.telehealthForm)
    this.telehealthForm = undefined
    if (isDone) broadcast('event:appointmentDetailsSucceeded')
  }
}

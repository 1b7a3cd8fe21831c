import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { FeedService } from '../home/feedService.ts'
import type { Appointment, AppointmentContext } from './careTeam.ts'

const MINUTE = 60 * 1000
const OPENS_BEFORE = 10 * MINUTE
/** How long after its end an appointment can still be joined. */
const CLOSES_AFTER = {
  TELETHERAPY: 15 * MINUTE,
  COACHING: 15 * MINUTE,
  GROUP_SESSION: 0,
  IN_PERSON: -Infinity,
}

/** What the member has booked. `SessionStart` leads into it. */
export class AppointmentsService extends MemberService {
  appointmentContext: AppointmentContext = this.held('appointmentContext', () => ({}))
  /** Claimed without an answer: they may be booked. */
  unsettled: number[] = this.stored('unsettled', () => [], 'unsettledAppointments')
  /** The appointment that is being started. */
  currentAppointment?: Appointment = this.held('currentAppointment', () => undefined)
  /** From a tap until the session opens, or does not. */
  isStarting = this.held('isStarting', () => false)
  /** The room of the video call that is on. */
  activeTelehealthRoomId?: string

  protected override readonly contextParts: ContextParts = {
    appointmentContext: { form: {}, take: (context) => this.setAppointmentContext(context) },
  }

  setAppointmentContext(context?: AppointmentContext) {
    this.appointmentContext = context ?? {}
  }

  getAppointmentContext() {
    return this.appointmentContext
  }

  /** Before the claim goes out: the phone may end the app before the answer. */
  noteClaim(appointmentId: number) {
    this.setUnsettled([...this.unsettled, appointmentId])
  }

  /** It is known whether they are booked. */
  settle(...appointmentIds: number[]) {
    if (this.unsettled.some((id) => appointmentIds.includes(id)))
      this.setUnsettled(this.unsettled.filter((id) => !appointmentIds.includes(id)))
  }

  private setUnsettled(appointmentIds: number[]) {
    this.unsettled = appointmentIds
    this.store('unsettled')
  }

  /** It can be joined now. */
  canStartAppointment(appointment: Appointment) {
    if (plainStore.get('isActiveTelehealthSession')) return false
    const now = Date.now()
    return appointment.startTime - OPENS_BEFORE <= now && now <= this.closesAt(appointment)
  }

  /** The last moment at which it can be joined. */
  closesAt({ appointmentType, startTime, duration }: Appointment) {
    return startTime + duration * MINUTE + CLOSES_AFTER[appointmentType]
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

  getCurrentAppointment() {
    return this.currentAppointment
  }
}

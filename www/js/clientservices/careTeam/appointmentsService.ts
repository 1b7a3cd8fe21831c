import { broadcast, on, once } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import type { OpenModal } from '../../overlays/modalStack.ts'
import { messaging } from '../../platform/messaging.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { t } from '../../texts.ts'
import type { AssessmentRequest } from '../assessments/assessments.ts'
import { AssessmentsService } from '../assessments/assessmentsService.ts'
import { AuthHttp } from '../core/authHttp.ts'
import { GeneralService } from '../core/generalService.ts'
import { MemberService, type ContextParts } from '../core/memberService.ts'
import { requireNetwork } from '../core/requireNetwork.ts'
import { tellFailure } from '../core/tellFailure.ts'
import { FeedService } from '../home/feedService.ts'
import { BackgroundFilm } from '../media/backgroundFilm.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { AgreementsService } from './agreementsService.ts'
import type { Appointment, AppointmentContext } from './careTeam.ts'
import { telehealthForm } from './modals.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    'event:appointmentDetailsSucceeded': undefined
    'event:appointmentDetailsFailed': undefined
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

/** What the member has booked, and the way into a session. */
export class AppointmentsService extends MemberService {
  private readonly agreements = service(AgreementsService)
  private readonly assessments = service(AssessmentsService)
  private readonly authHttp = service(AuthHttp)
  private readonly navigation = service(NavigationService)

  appointmentContext: AppointmentContext = this.held('appointmentContext', () => ({}))
  /** The appointment that is being started. */
  currentAppointment?: Appointment = this.held('currentAppointment', () => undefined)
  /** From a tap until the session opens, or does not. */
  isStarting = this.held('isStarting', () => false)
  /** The room of the video call that is on. */
  activeTelehealthRoomId?: string
  /** The form that comes before it. */
  telehealthForm?: OpenModal<unknown>
  private stopWaitingForAnswers = () => {}

  protected override readonly contextParts: ContextParts = {
    appointmentContext: { form: {}, take: (context) => this.setAppointmentContext(context) },
  }

  override logout() {
    super.logout()
    this.stopWaitingForAnswers()
  }

  setAppointmentContext(context?: AppointmentContext) {
    this.appointmentContext = context ?? {}
  }

  getAppointmentContext() {
    return this.appointmentContext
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

  /**
   * Starts a session for one from any card that shows it. Whoever closes the agreements or the form on the way has
   * changed their mind: nothing more happens.
   */
  async tappedAppointment(appointment: Appointment) {
    const { appointmentType, practitioner } = appointment
    if (this.isStarting || (appointmentType !== 'TELETHERAPY' && appointmentType !== 'COACHING')) return
    if (!this.canStartAppointment(appointment))
      return service(GeneralService).showToast(t('APPOINTMENT_UNAVAILABLE_MSG'))
    if (!requireNetwork('GENERIC_OFFLINE_ERROR')) return
    this.isStarting = true
    try {
      if (practitioner) {
        const { id, organization } = practitioner
        await this.agreements.requestAgreementsConfirmation(id, organization.organizationName)
      }
      this.currentAppointment = appointment
      await this.openAppointmentDetailsModal()
      const due = appointmentType === 'TELETHERAPY' && this.assessments.getDueDASSAssessmentRequest()
      if (due) await this.answerFirst(due, appointment.id)
      else await this.startCurrentAppointment()
    } catch (error) {
      tellFailure(error, t('JOIN_ERROR'))
    } finally {
      this.isStarting = false
    }
  }

  getCurrentAppointment() {
    return this.currentAppointment
  }

  async startCurrentAppointment() {
    if (this.currentAppointment) await this.startAppointment(this.currentAppointment)
  }

  /** Opens the video session, or tells the member that it cannot begin. */
  async startAppointment({ id, roomId }: Appointment) {
    const film = service(BackgroundFilm)
    film.pauseVideo()
    try {
      const { token } = (await this.getVideoToken(id)).data
      // Its messages would open over the session, whose screen switches it on again.
      messaging.client?.stop()
      await this.navigation.navigate('videochat', { token, roomId })
    } catch (error) {
      film.playVideo()
      tellFailure(error, t('JOIN_ERROR'))
    }
  }

  getVideoToken(appointmentId: number) {
    return this.authHttp.get<{ token: string }>(`/video/token/${appointmentId}`)
  }

  /** Asks for what the practitioner has to know. Rejects without a reason when the member does not tell it. */
  async openAppointmentDetailsModal() {
    const form = await telehealthForm.show()
    this.telehealthForm = form
    const endings: (() => void)[] = []
    const told = new Promise<void>((resolve, reject) => {
      endings.push(on('event:appointmentDetailsSucceeded', () => resolve()))
      endings.push(on('event:appointmentDetailsFailed', () => reject()))
      // A sign-out closes it, too.
      form.result.then(reject, reject)
    })
    return told.finally(() => endings.forEach((end) => end()))
  }

  /** True when the server has the member's details: the appointment then begins. */
  async closeTelehealthForm(isDone = false) {
    const form = this.telehealthForm
    this.telehealthForm = undefined
    broadcast(isDone ? 'event:appointmentDetailsSucceeded' : 'event:appointmentDetailsFailed')
    if (form) await service(OverlayService).modal.close(form)
  }

  /** The session begins when the questionnaire is answered. The latest tap counts. */
  private answerFirst({ id }: AssessmentRequest, appointmentId: number) {
    this.stopWaitingForAnswers()
    this.stopWaitingForAnswers = once(
      'event:dueDASSAssessmentFinished',
      () => void this.startCurrentAppointment(),
    )
    const { name = 'app.home' } = this.navigation.getCurrentState() ?? {}
    return this.assessments.startDueDASSAssessment(id, false, false, name, appointmentId)
  }
}

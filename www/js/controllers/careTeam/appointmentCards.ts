import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { Controller } from '../../foundation/controller.ts'
import { topLayer } from '../../foundation/layers.ts'
import { service } from '../../foundation/reactive.ts'
import { AppointmentFeedItemCtrl, type CardPlace } from './appointmentFeedItemCtrl.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** Home has been entered. */
    'event:refreshAppointment': undefined
  }
}

const MINUTE = 60_000

/** The cards of those appointments that a screen chooses. They keep up with the clock while it is open. */
export class AppointmentCards extends Controller {
  private readonly place: CardPlace
  cards: AppointmentFeedItemCtrl[] = []
  /** Some screens fold all but the first. */
  isUnfolded = false

  constructor(choose: () => Appointment[], place: CardPlace = {}) {
    super()
    this.place = place
    const show = () => this.show(choose())
    this.watch(choose, show)
    this.every(MINUTE, show)
    // The phone may have slept over night.
    this.on('event:appResumed', show)
    this.on('event:refreshAppointment', show)
    show()
    this.noteWhatIsSeen()
  }

  /**
   * A session that may be booked is, once the member has seen its card: they may count on it. So it must not stay
   * folded.
   */
  private noteWhatIsSeen() {
    const appointments = service(AppointmentsService)
    const isSeen = (id: number) =>
      this.isShown && topLayer() === this.layer && this.cards.some(({ appointment }) => appointment.id === id)
    const seen = () => appointments.unsettled.filter(isSeen)
    const settle = (ids: number[]) => {
      this.isUnfolded ||= ids.length > 0
      appointments.settle(...ids)
    }
    this.watch(seen, settle)
    settle(seen())
  }

  private show(appointments: Appointment[]) {
    this.cards = appointments.map((appointment) => {
      const card = this.cards.find((known) => known.appointment.id === appointment.id)
      card?.refresh(appointment)
      return card ?? new AppointmentFeedItemCtrl(appointment, this.place)
    })
  }
}

import { beforeEach, describe, expect, it, vi } from 'vitest'
import { broadcast } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import type { OpenModal } from '../../overlays/modalStack.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { AssessmentsService } from '../assessments/assessmentsService.ts'
import { GeneralService } from '../core/generalService.ts'
import { FeedService } from '../home/feedService.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { AgreementsService } from './agreementsService.ts'
import { AppointmentsService } from './appointmentsService.ts'
import type { Appointment, Practitioner } from './careTeam.ts'
import { telehealthForm } from './modals.ts'

const MINUTE = 60_000

beforeEach(() => {
  forgetServices()
  plainStore.remove('isActiveTelehealthSession')
})

function appointment(appointmentType: Appointment['appointmentType'], startsInMinutes: number): Appointment {
  return { id: 1, appointmentType, startTime: Date.now() + startsInMinutes * MINUTE, duration: 30 }
}

it.each<[Appointment['appointmentType'], startsIn: number, canStart: boolean]>([
  ['TELETHERAPY', 11, false],
  ['TELETHERAPY', 9, true],
  ['COACHING', -44, true],
  ['COACHING', -46, false],
  ['GROUP_SESSION', -29, true],
  ['GROUP_SESSION', -31, false],
  ['IN_PERSON', 0, false],
])('joins %s that starts in %i minutes: %s', (type, startsIn, canStart) => {
  expect(service(AppointmentsService).canStartAppointment(appointment(type, startsIn))).toBe(canStart)
})

it('joins no second session beside one that runs', () => {
  plainStore.set('isActiveTelehealthSession', 'true')
  expect(service(AppointmentsService).canStartAppointment(appointment('COACHING', 0))).toBe(false)
})

it('puts an appointment together from the feed and the appointment context', () => {
  const appointments = service(AppointmentsService)
  const booked = { ...appointment('COACHING', 0), roomId: 'blue' }
  const room = { roomType: 'TWILIO', groupId: 5 } as const
  appointments.setAppointmentContext({ appointments: [booked] })
  service(FeedService).setFeedContext({
    feedItems: [{ type: 'appointment', appointment: { ...booked, roomId: undefined, room } }],
  })
  expect(appointments.getFullAppointmentObject(1)).toEqual({ ...booked, room })
  expect(appointments.getFullAppointmentObject(2)).toBeNull()
})

describe('the way into a session', () => {
  const organization = { id: 3, organizationName: 'Stillwater' }
  const ines = { id: 7, organization } as Practitioner
  const session = { ...appointment('TELETHERAPY', 0), practitioner: ines, roomId: 'blue' }
  let appointments: AppointmentsService
  let go: ReturnType<typeof vi.fn>
  let tell: ReturnType<typeof vi.fn>
  let sign: ReturnType<typeof vi.fn>
  const settled = () => new Promise((resolve) => setTimeout(resolve))

  beforeEach(() => {
    appointments = service(AppointmentsService)
    go = vi.spyOn(service(NavigationService), 'navigate').mockResolvedValue() as never
    tell = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue(undefined as never) as never
    sign = vi.fn().mockResolvedValue(undefined)
    Object.assign(service(AgreementsService), { requestAgreementsConfirmation: sign })
    vi.spyOn(appointments, 'getVideoToken').mockResolvedValue({ data: { token: 'let me in' } } as never)
    vi.spyOn(telehealthForm, 'show').mockImplementation(
      async () => ({ result: new Promise(() => {}) }) as OpenModal<never>,
    )
  })

  it('leads past agreements and form, and begins once, though the form was closed the first time', async () => {
    void appointments.tappedAppointment(session)
    await settled()
    expect(sign).toHaveBeenCalledWith(7, 'Stillwater')
    await appointments.closeTelehealthForm(false)
    await settled()
    void appointments.tappedAppointment(session)
    // Two taps are one.
    void appointments.tappedAppointment(appointment('COACHING', 0))
    await settled()
    expect([appointments.getCurrentAppointment()?.roomId, go.mock.calls]).toEqual(['blue', []])
    await appointments.closeTelehealthForm(true)
    await settled()
    expect(go.mock.calls).toEqual([['videochat', { token: 'let me in', roomId: 'blue' }]])
    expect(tell).not.toHaveBeenCalled()
  })

  it('has the questionnaire that is due answered first, for therapy alone; the latest tap counts', async () => {
    const assessments = service(AssessmentsService)
    assessments.assessmentContext.requests = [
      { id: 1, assessmentId: 6, createdAt: 10, requesterId: 0 },
      { id: 2, assessmentId: 6, createdAt: 20, requesterId: 0 },
    ]
    const ask = vi.spyOn(assessments, 'startDueDASSAssessment').mockResolvedValue()
    const start = async (tapped: Appointment) => {
      void appointments.tappedAppointment(tapped)
      await settled()
      await appointments.closeTelehealthForm(true)
      await settled()
    }
    await start(session)
    await start(session)
    expect(ask).toHaveBeenLastCalledWith(2, false, false, 'app.home', 1)
    expect(go).not.toHaveBeenCalled()
    broadcast('event:dueDASSAssessmentFinished')
    broadcast('event:dueDASSAssessmentFinished')
    await settled()
    expect(go).toHaveBeenCalledTimes(1)

    await start({ ...session, appointmentType: 'COACHING' })
    expect([ask.mock.calls.length, go.mock.calls.length]).toEqual([2, 2])
  })

  it.each<[string, Partial<Appointment>, () => void, alerts: number]>([
    ['when it is too early', { startTime: Date.now() + 11 * MINUTE }, () => {}, 0],
    ['in person', { appointmentType: 'IN_PERSON' }, () => {}, 0],
    ['when nothing is signed', {}, () => sign.mockRejectedValue(undefined), 0],
    ['when nobody answers', {}, () => sign.mockRejectedValue(new Error('lost')), 1],
  ])('ends %s', async (_, changes, prepare, alerts) => {
    vi.spyOn(service(GeneralService), 'showToast').mockReturnValue()
    prepare()
    await appointments.tappedAppointment({ ...session, ...changes })
    expect([tell.mock.calls.length, appointments.isStarting]).toEqual([alerts, false])
    expect(telehealthForm.show).not.toHaveBeenCalled()
  })
})

/*
 * Runs the form and the cancellation controller against a real test server, with only the host's
 * modals and navigation replaced by mocks. The tests share one server and one member, and they
 * check the schedule as the service returns it, not just the state of the form. They depend on
 * their order: the first two cancel what they planned, so that the next one finds an empty
 * schedule.
 */
import { afterAll, beforeAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import type { PracticeAppointment } from '../../clientservices/practitioners/practiceAppointment.ts'
import { PracticeAppointmentsService } from '../../clientservices/practitioners/practiceAppointmentsService.ts'
import { service } from '../../foundation/reactive.ts'
import { AppointmentCancellationCtrl } from './appointmentCancellationCtrl.ts'
import { AppointmentFormCtrl } from './appointmentFormCtrl.ts'
import { ClientsCtrl } from './clientsCtrl.ts'

const server = await startTestServer()
afterAll(() => server.close())

/**
 * Both controllers get the same host and form, as on a screen, so a client list that is loaded
 * once serves both.
 */
function newForm() {
  const host = {
    clients: new ClientsCtrl(),
    recurringPeriodEnd: [null, 2, 4, 8, 12].map((value) => ({ value, shouldDisplay: true })),
    openEditAppointmentModal: vi.fn(),
    closeEditAppointmentModal: vi.fn(async () => {}),
    openCancelAppointmentModal: vi.fn(),
    closeCancelAppointmentModal: vi.fn(async () => {}),
    goToClient: vi.fn(),
    joinSession: vi.fn(),
  }
  const form = new AppointmentFormCtrl(host)
  return { host, form, cancellation: new AppointmentCancellationCtrl(host, form) }
}

const start = new Date('2031-03-03T10:00')
const planned = async () => {
  const { data } = await service(PracticeAppointmentsService).getAppointments(start.getTime())
  return data
}
/**
 * Takes the first entry, so it means what it says only while a single appointment is planned.
 */
const only = async () => (await planned())[0] as PracticeAppointment

let memberId: number
// The member must exist with this practitioner in the care team before the login, as the tests
// look for them among the practitioner's clients.
beforeAll(async () => {
  memberId = (await server.newMember({ careTeam: ['Ines'] })).id
  const ines = { email: 'ines@example.com', password: 'Quiet-River-7' }
  const { session } = await server.post('/account/login', ines)
  await openApp(server, { session: session! })
})

it('plans a series, changes one instance of it, and cancels it', async () => {
  const { host, form, cancellation } = newForm()
  await host.clients.refreshClients()
  const client = host.clients.clients.find(({ clientId }) => clientId === memberId)!
  await form.newAppointment(start, client)
  // The program types load without holding up `newAppointment`, so the default has to be waited
  // for.
  await vi.waitFor(() => expect(form.editAppointment!.programType).toMatchObject({ id: 2 }))
  await form.saveAppointment()
  expect(form.appointmentErrorFieldMessages).toEqual({
    programTypeDetail: 'APPOINTMENT_PROGRAM_DETAIL_TYPE_ERROR',
  })

  const edited = form.editAppointment!
  edited.programTypeDetail = edited.programType!.programTypeDetails![1]!
  edited.intervalDays = 7
  form.setRecurrencePeriod()
  // No length was chosen, so an interval of 7 days brings the usual 8.
  expect(edited.recurringPeriodEnd).toBe(8)
  // The first call marks the request as sent before it waits for anything, so the second returns
  // at once. The schedule below therefore holds one series, not two.
  await Promise.all([form.saveAppointment(), form.saveAppointment()])
  expect(form.showAppointmentConfirmation).toBe(true)
  expect(await planned()).toMatchObject([
    { startTime: start.getTime(), duration: 50, repeating: true, attendees: [{ accountId: memberId }] },
  ])
  await form.closeEditAppointmentModal()

  await form.updateAppointment(await only(), true)
  form.editAppointment!.startTime = new Date('2031-03-03T14:00')
  // `changeAppointment` is not set, so only this instance moves: the series gets an exception at
  // 10:00, and a single session stands at 14:00.
  await form.rescheduleRecurringAppointment()
  expect(await planned()).toMatchObject([
    { repeating: true, exceptions: [{ startTime: start.getTime() }] },
    { repeating: false, startTime: new Date('2031-03-03T14:00').getTime() },
  ])
  await form.closeEditAppointmentModal()

  for (const appointment of await planned()) {
    cancellation.cancelAppointment(appointment)
    await cancellation.confirmCancelAppointmentModal()
  }
  expect(await planned()).toEqual([])
})

it('keeps a change that is made before the program has come, and sends nothing without one', async () => {
  const { host, form, cancellation } = newForm()
  await host.clients.refreshClients()
  await form.newAppointment(
    start,
    host.clients.clients.find(({ clientId }) => clientId === memberId),
  )
  await vi.waitFor(() => expect(form.editAppointment!.programType).toMatchObject({ id: 2 }))
  const edited = form.editAppointment!
  edited.programTypeDetail = edited.programType!.programTypeDetails![0]!
  await form.saveAppointment()
  await form.closeEditAppointmentModal()

  await form.updateAppointment(await only())
  // Nothing was changed, so saving stops before any request and no confirmation appears.
  await form.saveAppointment(true)
  expect(form.showAppointmentConfirmation).toBe(false)
  await form.closeEditAppointmentModal()

  // Deliberately not awaited: `editAppointment` exists as soon as the call returns, while its
  // program type is still loading. The new start must still count as a change.
  const isOpen = form.updateAppointment(await only())
  form.editAppointment!.startTime = new Date('2031-03-04T09:00')
  await isOpen
  await form.saveAppointment(true)
  expect(await only()).toMatchObject({ startTime: new Date('2031-03-04T09:00').getTime() })
  cancellation.cancelAppointment(await only())
  await cancellation.confirmCancelAppointmentModal()
})

it('blocks time only when it ends after its start', async () => {
  const { form } = newForm()
  await form.newAppointment(start)
  // An end equal to the start is refused as well.
  Object.assign(form.editAppointment!, { appointmentType: 'BLOCKED', endTime: start })
  await form.saveAppointment()
  expect(form.appointmentModalError).toBe(true)
  // From 10:00 to 11:30 makes the 90 minutes expected below.
  form.editAppointment!.endTime = new Date('2031-03-03T11:30')
  await form.saveAppointment()
  expect(await only()).toMatchObject({
    appointmentType: 'BLOCKED',
    duration: 90,
    description: 'Blocked',
    attendees: [],
  })
})

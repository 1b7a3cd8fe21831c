/*
 * Drives the form with a server whose answer each test releases by hand, so that things can happen
 * while the details are on their way. The request for the last answers fails in each test, and the
 * fields are filled in by open(). The tests cover consent, closing the form early, and how long
 * entries are kept.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { SessionStart } from '../../clientservices/careTeam/sessionStart.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { AuthHttp } from '../../clientservices/core/authHttp.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { securely, startApp } from '../../testing/runningApp.ts'
import { TelehealthFormModalCtrl } from './telehealthFormModalCtrl.ts'

/**
 * Answers the latest post. It is set only once send has been called, so a test submits first and
 * then calls it.
 */
let arrive: () => void
const begin = vi.fn(async () => {})
const send = vi.fn(() => new Promise<never>((resolve) => (arrive = resolve as () => void)))

const appointment = (id: number): Appointment => ({
  id,
  appointmentType: 'COACHING',
  appointmentConsent: true,
  startTime: Date.now(),
  duration: 30,
})

beforeEach(async () => {
  await startApp()
  begin.mockClear()
  send.mockClear()
  service(AppointmentsService).currentAppointment = appointment(7)
  service(SessionStart).closeTelehealthForm = begin
  service(GeneralService).showToast = vi.fn()
  // The last answers cannot be had.
  Object.assign(service(AuthHttp), { get: () => Promise.reject(new Error('No reply')), post: send })
})

/**
 * The toast about the failed request shows that loading has ended, so the fields are filled only
 * after that.
 */
async function open() {
  const form = new TelehealthFormModalCtrl(createModalInstance(undefined, () => {}))
  await vi.waitFor(() => expect(service(GeneralService).showToast).toHaveBeenCalled())
  Object.assign(form.data, { address: 'Maple Street', city: 'Madison', state: 'WI', zipcode: '53703' })
  Object.assign(form.data, { phoneNumber: '(608) 555-0123', emergencyContactPhoneNumber: '(608) 555-0199' })
  Object.assign(form.data, { emergencyContactName: 'Ada', emergencyContactRelationship: 'Sister' })
  return form
}

it('lets nobody in without the consent that is needed, whatever the last answers were', async () => {
  const form = await open()
  await form.submit()
  expect(send).not.toHaveBeenCalled()
  form.hasConsented = true
  const submitted = form.submit()
  const sent = { appointmentId: 7, phoneNumber: '6085550123', telemedicineServicesConsent: true }
  // The post goes out before submit first waits, so it can be checked while the answer is still
  // pending. The phone number has lost its brackets, space and hyphen.
  expect(send.mock.calls).toEqual([
    ['/account/appointmentdetails', expect.objectContaining(sent), expect.anything()],
  ])
  arrive()
  await submitted
  expect(begin).toHaveBeenCalledExactlyOnceWith(true)
})

it('begins nothing when the member has closed the form before the server answered', async () => {
  const form = await open()
  form.hasConsented = true
  const submitted = form.submit()
  // The details still reach the server, but a form that has ended must not begin the session.
  form.end()
  arrive()
  await submitted
  expect(begin).not.toHaveBeenCalled()
})

it('keeps what was entered for that session, and only in memory, until it is sent or the session is over', async () => {
  const appointments = service(AppointmentsService)
  const first = await open()
  // Lets the watcher hand the entries to the drafts before the form ends.
  await nextTick()
  first.end()
  await service(Drafts).store()
  expect([...securely].join()).not.toContain('Maple')
  // Opens a new form for that session, whose fields come from the drafts if there are any.
  const entriesOf = (id: number) => {
    appointments.currentAppointment = appointment(id)
    return new TelehealthFormModalCtrl(createModalInstance(undefined, () => {})).data
  }
  expect(entriesOf(8).address).toBe('')
  expect(entriesOf(7)).toEqual(first.data)

  const form = await open()
  form.hasConsented = true
  const submitted = form.submit()
  arrive()
  await submitted
  // A successful post has dropped the draft, so the next form for session 7 begins empty.
  expect(entriesOf(7).address).toBe('')

  // Faked before the form is made, because its constructor sets the timer that drops the draft.
  vi.useFakeTimers()
  entriesOf(7).address = 'Elm Street'
  await nextTick()
  expect(entriesOf(7).address).toBe('Elm Street')
  // The session lasts 30 minutes from now, so after 46 minutes it is over and the draft is gone.
  vi.advanceTimersByTime(46 * 60_000)
  expect(entriesOf(7).address).toBe('')
  vi.useRealTimers()
})

import { beforeEach, expect, it, vi } from 'vitest'
import { AppointmentsService } from '../../clientservices/careTeam/appointmentsService.ts'
import { SessionStart } from '../../clientservices/careTeam/sessionStart.ts'
import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { AuthHttp } from '../../clientservices/core/authHttp.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { startApp } from '../../testing/runningApp.ts'
import { TelehealthFormModalCtrl } from './telehealthFormModalCtrl.ts'

let arrive: () => void
const begin = vi.fn(async () => {})
const send = vi.fn(() => new Promise<never>((resolve) => (arrive = resolve as () => void)))

beforeEach(async () => {
  await startApp()
  begin.mockClear()
  send.mockClear()
  const appointment = { id: 7, appointmentType: 'COACHING', appointmentConsent: true } as Appointment
  service(AppointmentsService).currentAppointment = appointment
  service(SessionStart).closeTelehealthForm = begin
  service(GeneralService).showToast = vi.fn()
  // The last answers cannot be had.
  Object.assign(service(AuthHttp), { get: () => Promise.reject(new Error('No reply')), post: send })
})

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
  expect(send).toHaveBeenCalledExactlyOnceWith('/account/appointmentdetails', expect.objectContaining(sent))
  arrive()
  await submitted
  expect(begin).toHaveBeenCalledExactlyOnceWith(true)
})

it('begins nothing when the member has closed the form before the server answered', async () => {
  const form = await open()
  form.hasConsented = true
  const submitted = form.submit()
  form.end()
  arrive()
  await submitted
  expect(begin).not.toHaveBeenCalled()
})

import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { CalmingService } from '../../www/js/clientservices/calmingStrategies/calmingService.ts'
import { CircleSupportService } from '../../www/js/clientservices/circleSupport/circleSupportService.ts'
import { NotificationService } from '../../www/js/clientservices/core/notificationService.ts'
import { SessionStart } from '../../www/js/clientservices/careTeam/sessionStart.ts'
import { AppointmentsService } from '../../www/js/clientservices/careTeam/appointmentsService.ts'
import { Drafts } from '../../www/js/clientservices/core/drafts.ts'
import { OverlayService } from '../../www/js/clientservices/shell/overlayService.ts'
import { SleepRoutineService } from '../../www/js/clientservices/sleepRoutine/sleepRoutineService.ts'
import { CalmingReminderScheduleCtrl } from '../../www/js/controllers/calmingStrategies/calmingReminderScheduleCtrl.ts'
import { TelehealthFormModalCtrl } from '../../www/js/controllers/sessions/telehealthFormModalCtrl.ts'
import { createModalInstance } from '../../www/js/foundation/modalCtrl.ts'
import { SleepRoutineScheduleCtrl } from '../../www/js/controllers/sleepRoutine/sleepRoutineScheduleCtrl.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

let member: MadeMember
beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  service(NotificationService).letSchedule()
})

/** On another device, while this one has the item open. */
async function change(address: string, changes: object) {
  const [kept] = await listAt(address)
  await server.put(`${address}/${kept!.id}`, { ...kept, ...changes }, member.session)
}

const listAt = async (address: string) =>
  (await server.get(address, member.session)).body as unknown as { id: number }[]

it('leaves a calm reminder the name that another device has given it', async () => {
  const address = '/account/calming/reminders'
  const calming = service(CalmingService)
  vi.spyOn(calming, 'backToMainState').mockReturnValue(true)
  const activities = calming.getActivities().map((activity) => ({
    ...activity,
    calmingActivityId: activity.id,
    active: true,
  }))
  const reminder = await calming.createReminder({
    ...calming.getDefaultReminder(1),
    title: 'Noon',
    activities,
  })
  const screen = new CalmingReminderScheduleCtrl({
    name: 'app.calming-reminder-edit',
    params: { reminder },
    data: {},
  })
  await change(address, { title: 'At noon' })
  screen.reminder.notificationTime = '12:30'
  await screen.save()
  await change(address, { title: 'Half past twelve' })
  await calming.turnOffReminder(reminder.id!)
  expect(await listAt(address)).toMatchObject([
    { title: 'Half past twelve', notificationTime: '12:30', notificationId: null },
  ])
})

it('leaves a sleep routine the name and the bedtime that another device has given it', async () => {
  const address = '/account/sleepRoutines/routines'
  const routines = service(SleepRoutineService)
  vi.spyOn(routines, 'backToMainState').mockReturnValue(true)
  const { id } = await routines.createRoutine(routines.getDefaultRoutine())
  const routine = routines.getRoutineById(id!)!
  const screen = new SleepRoutineScheduleCtrl({
    name: 'app.sleep-routine-edit',
    params: { id, routine },
    data: {},
  })
  await change(address, { title: 'Weekend', notificationTime: '22:30' })
  screen.form.routine.remindEarly = false
  await screen.submitRoutine()
  expect(await listAt(address)).toMatchObject([
    { title: 'Weekend', bedTime: '23:00', notificationTime: '23:00' },
  ])
})

it('leaves a supporter the name that another device has given them', async () => {
  const address = '/account/circleSupport/supporters'
  const circle = service(CircleSupportService)
  const [role, other] = circle.getRoles()
  const supporter = await circle.createSupporter({ name: 'Jo', supporterRoles: [role!], localId: 'jo' })
  await change(address, { name: 'Joanna' })
  await circle.updateSupporterRoles(supporter.id, [other!])
  expect(await listAt(address)).toMatchObject([{ name: 'Joanna', supporterRoles: [{ id: other!.id }] }])
})

it('says before a session that it was canceled on another device, and keeps nothing of where the member is', async () => {
  member = await server.newMember({ appointments: [{ startsIn: 5 }] })
  await openApp(server, member)
  const appointments = service(AppointmentsService)
  const [id] = member.appointmentIds
  appointments.currentAppointment = appointments.getFullAppointmentObject(id!) ?? undefined
  const close = vi.spyOn(service(SessionStart), 'closeTelehealthForm').mockResolvedValue()
  const showAlert = vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue()
  const form = new TelehealthFormModalCtrl(createModalInstance(undefined, () => {}))
  Object.assign(form.data, { address: 'Maple Street', city: 'Madison', state: 'WI', zipcode: '53703' })
  Object.assign(form.data, { phoneNumber: '(608) 555-0123', emergencyContactPhoneNumber: '(608) 555-0199' })
  Object.assign(form.data, { emergencyContactName: 'Ada', emergencyContactRelationship: 'Sister' })
  form.hasConsented = true
  await server.delete(`/account/appointments/${id}`, member.session)
  await form.submit()
  expect(close).toHaveBeenCalledExactlyOnceWith(false)
  expect(showAlert).toHaveBeenCalledExactlyOnceWith('APPOINTMENT_GONE')
  expect(service(Drafts).get(`details for session ${id!}`)).toBeUndefined()
})

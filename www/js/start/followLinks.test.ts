import { beforeEach, expect, it } from 'vitest'
import { AppointmentsService } from '../clientservices/careTeam/appointmentsService.ts'
import type { Reminder } from '../clientservices/core/reminder.ts'
import { OverlayService } from '../clientservices/shell/overlayService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { on } from '../foundation/events.ts'
import { service } from '../foundation/reactive.ts'
import { OverlayStack } from '../overlays/overlayStack.ts'
import { appLinks } from '../platform/appLinks.ts'
import { pushes, type PushListener } from '../platform/pushes.ts'
import { reminders } from '../platform/reminders.ts'
import { newPhone, signIn, startApp } from '../testing/runningApp.ts'
import { followLinks } from './followLinks.ts'

let openLink: (address: string) => void
let tapPush: PushListener['tapped']
let tapReminder: (reminder: Reminder) => void

beforeEach(async () => {
  newPhone()
  Object.assign(appLinks, { onOpen: (listener: typeof openLink) => (openLink = listener) })
  Object.assign(pushes, { listen: ({ tapped }: PushListener) => (tapPush = tapped) })
  Object.assign(reminders, { onTap: (listener: typeof tapReminder) => (tapReminder = listener) })
  await startApp()
  await signIn()
  followLinks()
})

const settled = () => new Promise((resolve) => setTimeout(resolve, 20))

it.each([
  ['link', () => openLink('hollbrin:/relax')],
  ['push', () => tapPush({ extras: { url: '/relax' } })],
  ['reminder', () => tapReminder({ id: 7, text: '', trigger: { at: new Date() }, data: { type: 'test' } })],
])('ends no session for a tapped %s, and follows it afterwards', async (_, tap) => {
  const router = service(RouterService)
  const appointments = service(AppointmentsService)
  on('event:reminderActivated', () => void router.go('app.relax'))
  await router.go('app.home')
  appointments.isStarting = true
  tap()
  await settled()
  expect(router.current?.name).toBe('app.home')
  await router.go('app.group-session', { appointmentId: 5 })
  appointments.isStarting = false
  await settled()
  expect(router.current?.name).toBe('app.group-session')
  await router.go('app.home')
  await settled()
  expect(router.current?.name).toBe('app.relax')
})

it('follows a link only when the member has closed what lies over the screen', async () => {
  const router = service(RouterService)
  await router.go('app.home')
  void service(OverlayService).showConfirm('Leave without saving?')
  openLink('hollbrin:/relax')
  await settled()
  expect(router.current?.name).toBe('app.home')
  const { view } = service(OverlayStack).overlays.at(-1)!
  if (view.kind === 'popup') view.buttons[0]!.tap(new Event('click'))
  await settled()
  expect(router.current?.name).toBe('app.relax')
})

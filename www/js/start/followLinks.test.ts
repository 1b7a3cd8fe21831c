import { beforeEach, expect, it } from 'vitest'
import { OverlayService } from '../clientservices/shell/overlayService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { service } from '../foundation/reactive.ts'
import { OverlayStack } from '../overlays/overlayStack.ts'
import { appLinks } from '../platform/appLinks.ts'
import { newPhone, signIn, startApp } from '../testing/runningApp.ts'
import { followLinks } from './followLinks.ts'

let openLink: (address: string) => void

beforeEach(async () => {
  newPhone()
  Object.assign(appLinks, { onOpen: (listener: typeof openLink) => (openLink = listener) })
  await startApp()
  await signIn()
  followLinks()
})

const settled = () => new Promise((resolve) => setTimeout(resolve, 20))

it('ends no session for a link, and follows it afterwards', async () => {
  const router = service(RouterService)
  await router.go('app.home')
  await router.go('app.group-session', { appointmentId: 5 })
  openLink('hollbrin:/relax')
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

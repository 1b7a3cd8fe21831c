import { beforeEach, expect, it } from 'vitest'
import { OverlayService } from '../clientservices/overlayService.ts'
import { forgetBackActions, onBackButton, pressBackButton } from '../foundation/backButton.ts'
import { SCREENS } from '../foundation/layers.ts'
import { forgetServices, service } from '../foundation/reactive.ts'
import { ScreenCtrl } from '../foundation/screenCtrl.ts'

beforeEach(() => {
  forgetServices()
  forgetBackActions()
})

class Page extends ScreenCtrl {}
const Template = {} as new () => { $props: { vm: Page } }
const newPage = () => new Page({ name: 'app.page', params: {}, data: {} })

it('gives the back button to the top overlay, then to the highest action of the screen', async () => {
  const { modal, popup } = service(OverlayService)
  const calls: string[] = []
  onBackButton(100, () => calls.push('shell'), SCREENS)
  onBackButton(1000, () => calls.push('override'), SCREENS)
  const page = await modal.open({ modalId: 'Help', template: Template, vm: newPage() })
  const answer = popup.confirm({ template: 'Leave?' })

  pressBackButton()
  await expect(answer).resolves.toBe(false)
  expect(modal.byId('Help')).toBeDefined()

  pressBackButton()
  await expect(page.result).rejects.toBeUndefined()
  expect(modal.byId('Help')).toBeUndefined()

  pressBackButton()
  expect(calls).toEqual(['override'])
})

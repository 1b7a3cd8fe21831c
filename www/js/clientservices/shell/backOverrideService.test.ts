import { expect, it, vi } from 'vitest'
import { pressBackButton } from '../../foundation/backButton.ts'
import { service } from '../../foundation/reactive.ts'
import { BackOverrideService } from './backOverrideService.ts'
import { NavigationService } from './navigationService.ts'
import { OverlayService } from './overlayService.ts'

it('goes back only when the member agrees, and leaves the question of another screen alone', async () => {
  const answers = [false, true]
  service(OverlayService).showConfirm = async () => answers.shift()!
  const calls: string[] = []
  service(NavigationService).goBack = () => calls.push('back')
  const override = service(BackOverrideService)

  const endFirst = override.addBackButtonOverride({
    message: 'Leave?',
    asked: () => calls.push('pause'),
    confirmed: () => calls.push('confirmed'),
    cancelled: () => calls.push('cancelled'),
  })
  pressBackButton()
  await vi.waitFor(() => expect(calls).toEqual(['pause', 'cancelled']))
  override.runBackButtonOverride()
  await vi.waitFor(() => expect(calls.slice(2)).toEqual(['pause', 'confirmed', 'back']))

  const endSecond = override.addBackButtonOverride({ message: 'Leave this one?' })
  endFirst()
  expect(override.runBackButtonOverride()).toBe(true)
  endSecond()
  expect([override.runBackButtonOverride(), pressBackButton()]).toEqual([false, false])
})

/*
 * Runs two back questions through the real override stack, with the dialog and the navigation
 * replaced by stubs, so that the single list `calls` shows the order of events.
 */
import { expect, it, vi } from 'vitest'
import { NavigationService } from '../clientservices/navigationService.ts'
import { OverlayService } from '../clientservices/overlayService.ts'
import { pressBackButton } from '../foundation/backButton.ts'
import { service } from '../foundation/reactive.ts'
import { addBackButtonOverride, backButtonOverride } from './backButtonOverride.ts'

it('goes back only when the member agrees, and leaves the question of another screen alone', async () => {
  const answers = [false, true]
  // The first question is refused and the second accepted.
  service(OverlayService).showConfirm = async () => answers.shift()!
  const calls: string[] = []
  service(NavigationService).goBack = () => calls.push('back')

  const onTap = () => calls.push('pause')
  const clearFirst = addBackButtonOverride({
    message: 'Leave?',
    onTap,
    onConfirm: () => calls.push('confirmed'),
    onCancel: () => calls.push('cancelled'),
  })
  pressBackButton()
  await vi.waitFor(() => expect(calls).toEqual(['pause', 'cancelled']))
  // The control on the screen gets the same function that the back button ran, so `onTap` comes
  // first again.
  backButtonOverride()!()
  await vi.waitFor(() => expect(calls.slice(2)).toEqual(['pause', 'confirmed', 'back']))

  const clearSecond = addBackButtonOverride({ message: 'Leave this one?' })
  // Clearing finds its own entry, not the top one, so the second question stays.
  clearFirst()
  expect(backButtonOverride()).toBeDefined()
  clearSecond()
  expect([backButtonOverride(), pressBackButton()]).toEqual([undefined, false])
})

import { beforeAll, beforeEach, expect, it, vi } from 'vitest'
import type { CompleteModalCtrl } from '../../controllers/shared/completeModalCtrl.ts'
import { forgetBackActions, pressBackButton } from '../../foundation/backButton.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { OverlayStack } from '../../overlays/overlayStack.ts'
import { CompleteModalService } from './completeModalService.ts'

// Read ahead, as the app does: the first read takes its time on a busy machine.
beforeAll(() => import('../../controllers/shared/completeModal.ts'), 20_000)

beforeEach(() => {
  forgetServices()
  forgetBackActions()
})

const shown = () => {
  const view = service(OverlayStack).overlays[0]?.view
  return view?.kind === 'modal' ? (view.vm as CompleteModalCtrl) : undefined
}

it('lets the caller go on when the member taps the button, and takes one at a time', async () => {
  const complete = service(CompleteModalService)
  const outcome = complete.open(undefined, '<p>Saved</p>', 'OK_GOT_IT')
  await expect(complete.open()).rejects.toBeUndefined()
  await vi.waitFor(() => expect(shown()?.title).toBe('GREAT_WORK_TITLE'))

  shown()!.close()

  await expect(outcome).resolves.toBeUndefined()
  expect(shown()).toBeUndefined()
  await expect(complete.dismiss()).resolves.toBeUndefined()
})

it.each([
  ['the back button', () => pressBackButton()],
  ['whoever opened it', () => service(CompleteModalService).dismiss()],
])('counts as dismissed when %s takes it away', async (_, takeAway) => {
  await expect(service(CompleteModalService).dismiss()).rejects.toBeUndefined()
  const outcome = service(CompleteModalService).open('GREAT_WORK_TITLE')
  await vi.waitFor(() => expect(shown()).toBeDefined())

  await takeAway()

  await expect(outcome).rejects.toBeUndefined()
  expect(shown()).toBeUndefined()
})

import { beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { OverlayStack } from '../../overlays/overlayStack.ts'
import { appStore } from '../../platform/appStore.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { AppRatingService } from './appRatingService.ts'
import { DeletionService } from './deletionService.ts'

const DAY = 24 * 60 * 60 * 1000
const rating = () => service(AppRatingService)
const deletion = () => service(DeletionService)

beforeEach(async () => {
  newPhone()
  vi.stubGlobal('fetch', async () => new Response(null, { status: 204 }))
  Object.assign(appStore, { hasReviews: true, askForReview: vi.fn() })
  await startApp()
  await switchNetwork(true)
})

const joined = (daysAgo: number) =>
  signIn({ createdAtStr: new Date(Date.now() - daysAgo * DAY).toISOString() })

/** The open question's buttons. */
const question = () => {
  const view = service(OverlayStack).overlays.at(-1)?.view
  return view?.kind === 'popup' ? view.buttons : undefined
}
const tap = (index: number) => question()![index]!.tap(new Event('click', { cancelable: true }))

it('asks for a rating from the third day on, once a day, until the member has decided', async () => {
  await joined(1)
  rating().checkForRatingPrompt()
  expect(question()).toBeUndefined()
  await joined(2)
  rating().checkForRatingPrompt()
  tap(1)
  rating().checkForRatingPrompt()
  expect(question()).toBeUndefined()

  vi.useFakeTimers({ now: Date.now() + DAY, toFake: ['Date'] })
  rating().checkForRatingPrompt()
  tap(2)
  expect(appStore.askForReview).toHaveBeenCalledOnce()
  vi.setSystemTime(Date.now() + DAY)
  rating().checkForRatingPrompt()
  expect(question()).toBeUndefined()
  rating().forceAppRatingPrompt()
  expect(question()).toHaveLength(3)
  vi.useRealTimers()
})

it('ends the session with the account, and keeps both when the server refuses', async () => {
  const ended = vi.fn()
  on('event:loginRequired', ended)
  await joined(9)
  expect(['delete', 'DELETE', 'delete ', ''].map((word) => deletion().validateDeleteText(word))).toEqual([
    true,
    true,
    false,
    false,
  ])
  vi.stubGlobal('fetch', async () => Response.json({ details: 'Call <b>us</b>' }, { status: 400 }))
  await expect(deletion().finishDelete('')).rejects.toThrow()
  expect(service(OverlayStack).overlays.at(-1)!.view).toMatchObject({
    content: 'Call &lt;b&gt;us&lt;/b&gt;',
  })
  expect(ended).not.toHaveBeenCalled()
  vi.stubGlobal('fetch', async () => new Response(null, { status: 204 }))
  await deletion().finishDelete('Too many reminders')
  expect(ended).toHaveBeenCalledWith({ showDataDisclaimer: true })
})

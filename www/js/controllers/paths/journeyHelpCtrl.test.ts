import { beforeEach, expect, it, vi } from 'vitest'
import { PathService } from '../../clientservices/paths/pathService.ts'
import { RouterService } from '../../clientservices/shell/routerService.ts'
import { forgetBackActions, pressBackButton } from '../../foundation/backButton.ts'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { setTexts } from '../../texts.ts'
import { JourneyHelpCtrl } from './journeyHelpCtrl.ts'

const router = () => service(RouterService)
const day = { nextState: 'app.path-day', nextStateParams: { pathId: 5, dayId: 502 } } as const

beforeEach(async () => {
  newPhone()
  vi.stubGlobal('fetch', async () => Response.json({}))
  await startApp()
  await signIn()
  forgetBackActions()
  setTexts({ JOURNEY_5_HELP_1: 'Hello %%REPLACE_NAME%%' })
  await router().go('app.tools')
  await router().go('app.paths')
})

it.each([
  ['finish', day, 'app.path-day', { pathId: 5, dayId: 502 }],
  ['finish', {}, 'app.path', { pathId: 5 }],
  ['optOut', { ...day, backState: 'app.home' }, 'app.home', {}],
  ['optOut', { ...day, backState: 'app.tools' }, 'app.tools', {}],
  // Reached from a link: its screen is not in the history of this tab.
  ['optOut', { ...day, backState: 'app.progress-moodTab' }, 'app.paths', {}],
  ['optOut', {}, 'app.paths', {}],
] as const)('leads on or back, and is not shown again: %s with %j', async (act, params, name, found) => {
  await router().go('app.journey-help', { pathId: 5, ...params })
  const completed = vi.fn()
  on('event:completedJourneyIntro', completed)
  const intro = new JourneyHelpCtrl(router().current!)
  expect(service(PathService).showPathIntro(5)).toBe(true)
  // Only the choice leads out.
  expect([pressBackButton(), router().current?.name]).toEqual([true, 'app.journey-help'])

  intro[act]()
  await vi.waitFor(() => expect(router().current).toMatchObject({ name, params: found }))
  expect(service(PathService).showPathIntro(5)).toBe(false)
  expect(completed).toHaveBeenCalledOnce()
})

it('has a way back for a journey without an introduction', async () => {
  await router().go('app.journey-help', { pathId: 7 })
  expect(new JourneyHelpCtrl(router().current!).slides).toEqual([])
  expect(pressBackButton()).toBe(false)
})

/*
 * Checks the route table and the moves of NavigationService against a real router, without
 * starting the app. Each test builds its history by visiting screens by name or opening an
 * address, makes one or more moves, waits for `settled`, and compares the entries that are left.
 * Two tests go through the whole table, so a new screen is covered as soon as it has a view.
 */
import { beforeEach, expect, it } from 'vitest'
import type { StateName } from '../../app.routes.ts'
import { forgetListeners } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { Environment } from '../core/environmentService.ts'
import { NavigationService } from './navigationService.ts'
import { RouterService } from './routerService.ts'

beforeEach(() => {
  // Gives each test a router with an empty history, and drops the `isDevelopment` that some tests
  // replace.
  forgetServices()
  forgetListeners()
})

/**
 * A function, not a constant: a constant would keep the router from before the services were
 * forgotten.
 */
const router = () => service(RouterService)
const navigation = () => service(NavigationService)
const enterable = () => router().states.filter(({ view }) => view)

async function visit(...names: StateName[]) {
  // One at a time, because a change that is replaced by the next one rejects.
  for (const name of names) await router().go(name, {}, { direction: 'forward' })
}

it('opens every screen by name, and by its address the first that has it', async () => {
  // The settings of servers refuse to open otherwise, and the loop visits them too.
  service(Environment).isDevelopment = () => true
  for (const { name, pattern } of enterable()) {
    await router().go(name)
    expect(router().isIn(name), name).toBe(true)
    expect(router().match(pattern.path), name).toBeDefined()
  }
})

it('has a screen for every address, but for those that lead into the window of the therapy', () => {
  // Read, not loaded: that takes half a minute.
  const pairs = import.meta.glob<string>('../../controllers/*/screens.ts', {
    eager: true,
    import: 'default',
    query: '?raw',
  })
  // Looks for a line such as `  'app.goals': ` in the source text, so the two spaces of
  // indentation count. A feature without such a file yields an empty text, and its screens are
  // listed as missing.
  const missing = enterable().filter(
    ({ name, feature }) =>
      !new RegExp(`^  '?${name}'?: `, 'm').test(pairs[`../../controllers/${feature}/screens.ts`] ?? ''),
  )
  expect(missing.map(({ name }) => name)).toEqual([
    'app.careteam-therapyAssess',
    'app.careteam-therapyAssessPoll',
    'app.careteam-therapyAssessResource',
  ])
})

it.each([
  ['/app/onboarding', 'app.onboarding'],
  ['/app/account/resources', 'app.resources'],
  ['/app/habits?date=2024-05-01', 'app.habits'],
  ['/app/home/mood?habitId=1&day=2024-05-01', 'app.home-Mood'],
  ['/app/sleep-routines/routines/new', 'app.sleep-routine'],
  ['/app/tools/paths/mood?habitId=1', 'app.paths-Mood'],
  ['/app/tools/paths/12/days/40?homeworkId=7', 'app.path-day'],
  ['/app/careteamtab', 'app.careteam-tab'],
])('finds the screen of %s', (address, name) => {
  expect(router().match(address)?.name).toBe(name)
})

it('opens the settings of servers for developers only', async () => {
  service(Environment).isDevelopment = () => false
  await expect(router().go('app.environments')).rejects.toThrow()
})

/**
 * The columns are the visited screens, the name, `extraBacks`, `stopOnFirst` and the entries left.
 * The sign of the extra steps does not matter: with `-1`, goals at index 1 leads to index 0, the
 * edit screen. With `2`, index 0 would lead to -2, where there is no entry, so goals itself is the
 * target.
 */
const [goals, steps, edit] = ['app.goals', 'app.goals-steps', 'app.goals-edit-goal-title'] as const
it.each([
  ['the screen before', [goals, steps, edit], steps, 0, false, [goals, steps]],
  ['the oldest of several', [steps, goals, steps, edit], steps, 0, false, [steps]],
  ['the newest of several', [steps, goals, steps, edit], steps, 0, true, [steps, goals, steps]],
  ['a step further back', [edit, goals, steps], goals, -1, false, [edit]],
  ['no further than the history goes', [goals, steps], goals, 2, false, [goals]],
])('goes back to %s', async (_, visited, name, extraBacks, stopOnFirst, left) => {
  await visit(...visited)
  expect(navigation().backToState(name, extraBacks, stopOnFirst)).toBe(true)
  await router().settled
  expect(router().entries.map((entry) => entry.name)).toEqual(left)
})

it("stays when the tab's history does not have the state", async () => {
  // Home lies in another tab, and the entries searched are only those of the current one.
  await visit('app.goals', 'app.home')
  expect(navigation().backToState('app.goals')).toBe(false)
  expect(router().current?.name).toBe('app.home')
})

it('hands a changed record to the screen that waits for it, and adds no parameter', async () => {
  await visit('app.goals-steps', 'app.goals-edit-goal-title')
  const goal = { title: 'Walk every day' }
  // Works only because the entry already has `selectedGoal` among its parameters, although the
  // visit gave none; a name that is not there is ignored.
  navigation().updateParamsForState('app.goals-steps', 'selectedGoal', goal)
  // @ts-expect-error The route table gives this screen no such parameter.
  navigation().updateParamsForState('app.goals-steps', 'unknown', 1)
  navigation().goBack()
  await router().settled
  expect(router().current?.params.selectedGoal).toBe(goal)
  expect(router().current?.params).not.toHaveProperty('unknown')
})

it("leads from a screen that was opened by its address to its tab's first one, and then to Home", async () => {
  await router().open('/app/circlesupport/supporter/4')
  // Explore replaces the supporter's screen, Home replaces Explore because that is already a tab's
  // first screen, and at Home a further step changes nothing.
  for (const root of ['app.explore', 'app.home', 'app.home']) {
    navigation().goBack()
    await router().settled
    expect(router().entries.map(({ name }) => name)).toEqual([root])
  }
})

// In the first row a screen lies before, so the name given is not used. In the second the
// journey's day takes the place of the only entry.
it.each([
  [['app.home', 'app.infocard'] as const, 'app.home'],
  [['app.infocard'] as const, 'app.path-day'],
])('leads back from %j, and from a reloaded screen to the one that it belongs to', async (visited, name) => {
  await visit(...visited)
  navigation().goBackOr('app.path-day', { pathId: 5, dayId: 501 })
  await router().settled
  expect(router().entries.map((entry) => entry.name)).toEqual([name])
})

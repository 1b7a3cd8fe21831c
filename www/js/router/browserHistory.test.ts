// @vitest-environment jsdom
import { beforeEach, expect, it } from 'vitest'
import { forgetListeners, on } from '../foundation/events.ts'
import { BrowserHistory } from './browserHistory.ts'
import { Router } from './router.ts'

const rows = [
  { name: 'home', url: '/home', view: 'home' },
  { name: 'me', url: '/me', view: 'home' },
  { name: 'link', url: '/link', view: 'home' },
] as const
type Name = (typeof rows)[number]['name']

class TestRouter extends Router<Name> {
  constructor() {
    super(rows, { fallback: 'home', coveringViews: [] })
  }
}

let router: TestRouter
let history: BrowserHistory<Name>

beforeEach(() => {
  forgetListeners()
  location.hash = '/me'
  router = new TestRouter()
  history = new BrowserHistory(router, () => false)
})

// First: the histories of other tests go on listening to the same page.
it('is where the member was when the browser leaves a slow screen before it has come', async () => {
  history = new BrowserHistory(router, () => {
    void router.back()
    return true
  })
  await history.start('/home', true)
  await router.go('home')
  await new Promise((resolve) => setTimeout(resolve, 20))
  const { loadScreen } = router
  router.loadScreen = async (state) => {
    await new Promise((resolve) => setTimeout(resolve, 100))
    return loadScreen(state)
  }
  location.hash = '/link'
  await new Promise((resolve) => setTimeout(resolve, 20))
  window.history.back()
  await new Promise((resolve) => setTimeout(resolve, 250))
  expect([router.current?.name, location.hash]).toEqual(['home', '#/home'])
})

it('starts elsewhere when the address is refused', async () => {
  on('event:screenChangeStart', ({ target, refuse }) => target.name === 'me' && refuse())
  await history.start('/home', true)
  expect([router.current?.name, location.hash]).toEqual(['home', '#/home'])
})

it('stays with a link that is opened while the app still starts', async () => {
  const start = history.start('/home', true)
  void router.go('link')
  await start
  expect([router.current?.name, location.hash]).toEqual(['link', '#/link'])
})

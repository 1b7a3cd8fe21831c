// @vitest-environment jsdom
import { beforeEach, expect, it, vi } from 'vitest'
import { createApp, defineComponent, h, nextTick } from 'vue'
import { OverlayService } from '../clientservices/shell/overlayService.ts'
import { RouterService } from '../clientservices/shell/routerService.ts'
import { forgetListeners } from '../foundation/events.ts'
import { forgetServices, service } from '../foundation/reactive.ts'
import { ScreenCtrl } from '../foundation/screenCtrl.ts'
import OverlayHost from '../overlays/overlayHost.vue'
import { stageKey } from './placement.ts'
import RouterView from './routerView.vue'
import { screen } from './screen.ts'

class NameCtrl extends ScreenCtrl {
  readonly name = this.state.name
  parts: string[] = []
}

const Name = defineComponent({
  props: { vm: { type: NameCtrl, required: true } },
  setup: (props) => () => h('h1', props.vm.name),
})

const FlowWindow = defineComponent({
  props: { vm: { type: Object, required: true } },
  setup: () => () => h(RouterView, { name: 'modal-nav' }),
})

/** The titles that can be seen, from the lowest to the highest. */
const titles = () => [...document.querySelectorAll('.shown h1')].map((title) => title.textContent)

beforeEach(() => {
  forgetServices()
  forgetListeners()
  document.body.innerHTML = '<div id="app"></div>'
  // The test's page has no animations, and nothing is ever in sight.
  Element.prototype.getAnimations = () => []
  vi.stubGlobal(
    'IntersectionObserver',
    class {
      observe() {}
      disconnect() {}
    },
  )
})

it('shows a substitute for a page that cannot be drawn, at once or later, and leaves one whose part fails', async () => {
  const Fragile = defineComponent({
    props: { vm: { type: NameCtrl, required: true } },
    setup: (props) => () => [h('h1', props.vm.parts.join())],
  })
  const Page = defineComponent({
    props: { vm: { type: NameCtrl, required: true } },
    setup: (props) => () => [h('h1', 'Page'), h(Fragile, props)],
  })
  const router = service(RouterService)
  const told = vi.fn()
  const app = createApp({ render: () => h(RouterView, { name: 'homeContent' }) })
  app.config.errorHandler = told
  app.provide(stageKey, router.stage).mount('#app')
  router.stage.substitute = screen(Name, NameCtrl)
  const open = async (
    name: 'app.home' | 'app.habits' | 'app.relax',
    template: typeof Page,
    parts?: string[],
  ) => {
    class PartsCtrl extends NameCtrl {
      override parts = parts!
    }
    router.loadScreen = () => Promise.resolve(screen(template, PartsCtrl))
    await router.go(name, {}, { animate: false })
    await vi.waitFor(() => expect(titles()[0]).toBeTruthy())
    return router.stage.screensOf('homeContent').at(-1)!.controller as NameCtrl
  }

  await open('app.home', Fragile)
  expect(titles()).toEqual(['app.home'])
  await open('app.habits', Page)
  expect(titles()).toEqual(['Page'])
  const relax = await open('app.relax', Fragile, ['Rain'])
  expect(titles()).toEqual(['Rain'])
  relax.parts = undefined!
  await vi.waitFor(() => expect(titles()).toEqual(['app.relax']))
  expect(told).toHaveBeenCalledTimes(3)
  app.unmount()
})

it('shows a flow in the window that opens after its first screen, above the tab that stays', async () => {
  const router = service(RouterService)
  const { modal } = service(OverlayService)
  router.loadScreen = () => Promise.resolve(screen(Name, NameCtrl))
  const app = createApp({ render: () => [h(RouterView, { name: 'careteamContent' }), h(OverlayHost)] })
  app.provide(stageKey, router.stage).mount('#app')

  await router.go('app.careteam')
  await router.go('app.coach-self-schedule.intro')
  const flow = await modal.open({ modalId: 'flow', template: FlowWindow, vm: {} })
  expect(titles()).toEqual(['app.careteam', 'app.coach-self-schedule.intro'])
  await router.go('app.coach-self-schedule.details')
  await nextTick()
  expect(titles()).toEqual(['app.careteam', 'app.coach-self-schedule.details'])

  await router.go('app.careteam', {}, { replace: true, animate: false })
  await nextTick()
  expect(titles()).toEqual(['app.careteam', 'app.coach-self-schedule.details'])
  await modal.close(flow)
  // The window takes its last screen along as it slides away.
  await vi.waitFor(() => expect(titles()).toEqual(['app.careteam']))
  expect(router.entries.map(({ name }) => name)).toEqual(['app.careteam'])
  app.unmount()
})

// @vitest-environment jsdom
import { createApp, h, nextTick, reactive } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import ScrollArea from './scrollArea.vue'

afterEach(() => document.body.replaceChildren())

it('says so when its content cannot be drawn, and draws it as soon as it can', async () => {
  const records = reactive<{ title?: string }[]>([{ title: 'A walk' }])
  let isOutOfOrder = false
  const report = vi.fn()
  const content = () => {
    if (isOutOfOrder) throw new Error('out of order')
    // A record without a title makes this throw while drawing; the click handler throws only when
    // tapped.
    return records.map(({ title }) => h('button', { onClick: fail }, title!.toUpperCase()))
  }
  const app = createApp({ render: () => h('div', { 'data-screen': 1 }, h(ScrollArea, null, content)) })
  app.config.globalProperties.$t = (key) => key
  // Takes the errors that reach the app, so that the failing tap can be counted instead of ending
  // the test.
  app.config.errorHandler = report
  app.mount(document.body.appendChild(document.createElement('div')))
  const shown = () => document.querySelector('.page')!.textContent

  // A tap that fails is another matter.
  document.querySelector('button')!.click()
  await nextTick()
  expect([shown(), report.mock.calls.length]).toEqual(['A WALK', 1])

  records.push({})
  await nextTick()
  expect(shown()).toBe('SCREEN_UNAVAILABLE')
  // A plain variable, not a reactive one: changing it draws nothing by itself. The title set next
  // causes the new attempt, which fails for this second reason.
  isOutOfOrder = true
  records[1]!.title = 'A talk'
  await nextTick()
  expect(shown()).toBe('SCREEN_UNAVAILABLE')

  // The member comes back.
  isOutOfOrder = false
  // No record changes here, so the event alone has to bring the content back, now with both
  // titles.
  document.querySelector('[data-screen]')!.dispatchEvent(new CustomEvent('screen-entered'))
  await nextTick()
  expect(shown()).toBe('A WALKA TALK')
})

function fail() {
  throw new Error('The tap fails')
}

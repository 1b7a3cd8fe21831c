// @vitest-environment jsdom
import { createApp, h, nextTick, reactive } from 'vue'
import { afterEach, expect, it, vi } from 'vitest'
import ChipSelect from './chipSelect/chipSelect.vue'
import ToggleSwitch from './toggleSwitch/toggleSwitch.vue'

afterEach(() => document.body.replaceChildren())

function show(draw: () => ReturnType<typeof h>) {
  const app = createApp({ render: draw })
  app.config.globalProperties.$t = (key) => key
  app.config.errorHandler = () => {}
  app.mount(document.body.appendChild(document.createElement('div')))
}

const toggle = () => document.querySelector<HTMLButtonElement>('[role="switch"]')!
const isOn = () => toggle().getAttribute('aria-checked') === 'true'

it('turns at once, and back when the record has not followed', async () => {
  const record = reactive({ isOn: false })
  const answers: ((isAccepted: boolean) => void)[] = []
  const onChange = vi.fn(async (value: boolean) => {
    if (!(await new Promise<boolean>((resolve) => answers.push(resolve)))) throw new Error('refused')
    record.isOn = value
  })
  show(() => h(ToggleSwitch, { modelValue: record.isOn, onChange }))

  toggle().click()
  await nextTick()
  expect(isOn()).toBe(true)
  answers[0]!(false)
  await vi.waitUntil(() => !isOn())

  toggle().click()
  answers[1]!(true)
  await vi.waitUntil(() => record.isOn)
  record.isOn = false
  await vi.waitUntil(() => !isOn())
  expect(onChange.mock.calls).toEqual([[true], [true]])
})

it('shows only the chips that are offered, also when two have the same name', async () => {
  const form = reactive({ times: ['1:00', '1:00', '2:00'] })
  show(() => h(ChipSelect<number>, { options: form.times.map((name, value) => ({ name, value })) }))
  form.times = ['1:00', '3:00']
  await nextTick()
  expect([...document.querySelectorAll('button')].map((chip) => chip.textContent!.trim())).toEqual(form.times)
})

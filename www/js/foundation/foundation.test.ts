/*
 * Tries out services, derived values, events, error reports and the ending of screens, mostly
 * through small classes made for one test. Services and listeners live in shared state outside the
 * tests, so both are forgotten before each one. The error handler is not reset with them: a test
 * that counts reports sets its own first.
 */
import { beforeEach, expect, it, vi } from 'vitest'
import { computed, nextTick } from 'vue'
import { reportWithoutContent, setErrorHandler } from './errors.ts'
import { broadcast, forgetListeners, on, once } from './events.ts'
import { forgetServices, Reactive, service, Service } from './reactive.ts'
import { ScreenCtrl } from './screenCtrl.ts'

beforeEach(() => {
  forgetServices()
  // Also forgets which steps of the start have passed; otherwise onNowOrLater could answer at once
  // because of an earlier test.
  forgetListeners()
})

/**
 * Hen and Egg ask for each other in their fields, so service has to cope with a circle.
 */
class Hen extends Service {
  private readonly egg = service(Egg)
  private heard = 0
  readonly laid: string[] = []

  constructor() {
    super()
    on('event:online', () => this.heard++)
  }

  get summary() {
    return `${this.laid.join()} ${this.heard} ${this.egg.size}`
  }
}

class Egg extends Service {
  readonly hen = service(Hen)
  size = 1
}

it('redraws for changes made by a listener, through a private member and in another service', () => {
  const hen = service(Hen)
  const shown = computed(() => hen.summary)
  // Nothing laid joins to an empty text, hence the leading space before 0 events and size 1.
  expect(shown.value).toBe(' 0 1')

  // Three routes of change: the listener raises a private field, an array grows in place, and
  // another service's field is set.
  broadcast('event:online')
  hen.laid.push('first')
  service(Egg).size = 2

  expect(shown.value).toBe('first 1 2')
  expect(service(Egg).hen).toBe(hen)
})

it('keeps a derived value until what it was made of changes', () => {
  const workOut = vi.fn((steps: { isDone: boolean }[]) => steps.filter(({ isDone }) => !isDone))
  class Goal extends Reactive {
    title = 'Sleep'
    readonly steps = [{ isDone: false }, { isDone: false }]
    readonly openSteps = this.derived(() => workOut(this.steps))
  }
  const goal = new Goal()
  expect([goal.openSteps.length, goal.openSteps.length]).toEqual([2, 2])
  // The title is not read by the derivation, so the next read must reuse the kept value and
  // workOut stays at one call.
  goal.title = 'Sleep well'
  expect(goal.openSteps).toHaveLength(2)
  expect(workOut).toHaveBeenCalledTimes(1)

  goal.steps[0]!.isDone = true
  expect(goal.openSteps).toHaveLength(1)
})

it('reaches every listener in order, whatever one of them throws or removes', () => {
  const failures = vi.fn()
  setErrorHandler(failures)
  const calls: string[] = []
  on('event:online', () => {
    calls.push('first')
    // Declared further down, but this runs only at the broadcast, when stopThird has its value.
    stopThird()
    throw new Error('broken')
  })
  once('event:online', () => calls.push('once'))
  const stopThird = on('event:online', () => calls.push('removed'))
  on('event:online', () => calls.push('last'))

  broadcast('event:online')
  broadcast('event:online')

  // In the first round the third listener is removed before its turn; in the second the once
  // listener is gone as well. The first one throws in both rounds, which makes two failures.
  expect(calls).toEqual(['first', 'once', 'last', 'first', 'last'])
  expect(failures).toHaveBeenCalledTimes(2)
})

it('tells a screen of a step of the start that has passed, and of the next one', () => {
  broadcast('event:userContextInitialized', { creatingAccount: true })
  const heard: boolean[] = []
  class Late extends ScreenCtrl {
    /**
     * onNowOrLater is protected, so the test reaches it through a method of a subclass.
     */
    listen() {
      this.onNowOrLater('event:userContextInitialized', ({ creatingAccount }) => heard.push(creatingAccount))
      this.onNowOrLater('event:initializedFromStorage', () => heard.push(false))
    }
  }
  const late = new Late({ name: 'app.late', params: {}, data: {} })
  late.listen()
  expect(heard).toEqual([true])
  // This step had not passed when listen ran, so it is heard now; after the end its repetition is
  // not.
  broadcast('event:initializedFromStorage')
  late.end()
  broadcast('event:initializedFromStorage')
  expect(heard).toEqual([true, false])
})

it('reports a record that cannot be used without a word of it', () => {
  const report = vi.fn<(error: unknown) => void>()
  setErrorHandler(report)
  try {
    JSON.parse('my diary')
  } catch (error) {
    reportWithoutContent(error, 'The diary cannot be read')
  }
  // The error's name has replaced its message, and the message is cut from the stack, whose frames
  // still name this file.
  const { message, stack } = report.mock.lastCall![0] as Error
  expect(message + stack).toContain('SyntaxError')
  expect(stack).toContain('foundation.test.ts')
  expect(message + stack).not.toContain('diary')
})

it('ends with a screen what the screen started, even when it starts late', async () => {
  vi.useFakeTimers()
  class Clock extends ScreenCtrl {
    ticks = 0
    start() {
      this.every(10, () => this.ticks++)
      this.on('event:online', () => (this.ticks += 100))
    }
  }
  const clock = new Clock({ name: 'app.clock', params: {}, data: {} })
  clock.start()
  vi.advanceTimersByTime(20)
  clock.end()
  // Starting after the end: onEnd stops the new interval and listener at once, so neither the
  // event's 100 nor further ticks arrive. The 2 comes from 20 milliseconds at one tick every 10.
  clock.start()
  broadcast('event:online')
  vi.advanceTimersByTime(100)
  await nextTick()

  expect(clock.ticks).toBe(2)
  vi.useRealTimers()
})

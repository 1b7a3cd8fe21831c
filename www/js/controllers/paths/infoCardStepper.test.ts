import { beforeEach, expect, it, vi } from 'vitest'
import type { InfoCard } from '../../clientservices/paths/path.ts'
import { broadcast, forgetListeners } from '../../foundation/events.ts'
import type { ScreenChangeStart } from '../../router/change.ts'
import { InfoCardStepper } from './infoCardStepper.ts'

beforeEach(forgetListeners)

function cardsOf(count: number, options = {}) {
  const infoCards: InfoCard[] = Array.from({ length: count }, (_, id) => ({ id, layout: 'DEFAULT' }))
  const host = { onEnd: vi.fn(), onFirstStepBack: vi.fn(), onLastStepNext: vi.fn(), onText: vi.fn() }
  return { host, cards: new InfoCardStepper(host, { infoCards, ...options }) }
}

it('leads through the cards, and out at both ends', async () => {
  const { host, cards } = cardsOf(3)
  await cards.goToNextStep()
  await cards.goToNextStep('Less worry')
  expect([cards.step, cards.isOnLast]).toEqual([2, true])
  expect(host.onText).toHaveBeenCalledExactlyOnceWith('Less worry')
  expect(host.onLastStepNext).not.toHaveBeenCalled()

  let save = () => {}
  host.onLastStepNext.mockReturnValue(new Promise<void>((resolve) => (save = resolve)))
  const saving = [cards.goToNextStep(), cards.goToNextStep()]
  expect(cards.isBusy).toBe(true)
  save()
  await Promise.all(saving)
  expect(host.onLastStepNext).toHaveBeenCalledExactlyOnceWith('Less worry')
  expect([cards.step, cards.isBusy]).toEqual([2, false])

  for (const step of [1, 0, 0]) {
    await cards.goBackClicked()
    expect(cards.step).toBe(step)
  }
  expect(host.onFirstStepBack).toHaveBeenCalledOnce()
})

it('has a way out without cards', async () => {
  const { host, cards } = cardsOf(0)
  await cards.goToNextStep()
  await cards.goBackClicked()
  expect(host.onLastStepNext).not.toHaveBeenCalled()
  expect(host.onFirstStepBack).toHaveBeenCalledOnce()
})

it.each([
  ['the first card', 0, 'app.home', { passes: true, step: 0 }],
  ['a card in the middle', 1, 'app.home', { passes: false, step: 0 }],
  ['a card in the middle, to the sign-in screen', 1, 'app.login', { passes: true, step: 1 }],
  ['the last card', 2, 'app.home', { passes: true, step: 2 }],
])('lets another screen come, or goes back one card: from %s', async (_, steps, name, { passes, step }) => {
  const { cards } = cardsOf(3)
  for (let at = 0; at < steps; at++) await cards.goToNextStep()
  const refuse = vi.fn()
  broadcast('event:screenChangeStart', { target: { name }, refuse } as unknown as ScreenChangeStart)
  expect({ passes: refuse.mock.calls.length === 0, step: cards.step }).toEqual({ passes, step })
})

it('asks before the arrow leads back from what plays, and only there', async () => {
  const { cards } = cardsOf(3, { asksBeforeBack: true })
  const ask = vi.fn<() => Promise<boolean>>().mockResolvedValue(false)
  cards.askBeforeBack(1, ask)
  await cards.goToNextStep()
  await cards.goBackClicked()
  expect(cards.step).toBe(1)

  // The sound ends, and leads on, while the question stands.
  ask.mockImplementationOnce(async () => {
    await cards.goToNextStep()
    return true
  })
  await cards.goBackClicked()
  expect(cards.step).toBe(2)

  await cards.goBackClicked()
  ask.mockResolvedValue(true)
  await cards.goBackClicked()
  expect([cards.step, ask.mock.calls.length]).toEqual([0, 3])
})

it('begins a card with its own text only until the member has written there', () => {
  const open = () => cardsOf(1, { infoCards: [{ id: 7, initialTextInput: 'I want to' }] }).cards
  const cards = open()
  expect(cards.card!.initialTextInput).toBe('I want to')
  cards.keepText(cards.card!, 'Sleep through the night')
  expect(open().card!.initialTextInput).toBe('Sleep through the night')
})

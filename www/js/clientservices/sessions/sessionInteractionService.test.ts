/*
 * Replays recorded interactions against a video element moved by hand and a fake clock, and checks
 * which broadcasts come when. `replay` starts with a fresh service and writes each broadcast into
 * `told` as a short sign; `news` reads these and empties the list. The clock and the film are
 * separate: advancing the timers does not change `currentTime`, so a test gives the new position
 * along with the event.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { Environment } from '../core/environmentService.ts'
import type { SessionInteraction } from './recordings.ts'
import { SessionInteractionService } from './sessionInteractionService.ts'

/** What a video element reports, by hand. */
class Film extends EventTarget {
  currentTime = 0
  paused = true
  /**
   * Enough for the service to attach its listeners at once, without waiting for `loadeddata`.
   */
  readyState = 2
  tell(event: string, seconds = this.currentTime) {
    this.currentTime = seconds
    // Set before the event goes out, as it would be in a browser; the service reads `paused` when
    // `canplaythrough` comes.
    if (event === 'playing') this.paused = false
    if (event === 'pause') this.paused = true
    this.dispatchEvent(new Event(event))
  }
}

const heart = (id: number, position: number): SessionInteraction => ({
  ...{ id, position, type: 'EMOJI', content: 'HEART' },
})
/**
 * Sorted by position, as the service requires. The last one has no content and is therefore told
 * as "-".
 */
const recorded: SessionInteraction[] = [
  heart(1, 1000),
  { id: 2, type: 'MESSAGE_PINNED', position: 4000, content: 'T' },
  heart(3, 8000),
  { id: 4, type: 'MESSAGE_UNPINNED', position: 10_000 },
]

/** What was told since the last look: reactions by id, the pinned text, "-" for none, "x" when all floats go. */
let told: string[] = []
const news = () => told.splice(0).join(' ')

function replay({ isIos = false, interactions = recorded } = {}) {
  forgetServices()
  forgetListeners()
  // Has to come before the service is made, which asks for `isIos` only once.
  vi.spyOn(service(Environment), 'isIos').mockReturnValue(isIos)
  on('event:emojiInteraction', ({ id }) => told.push(String(id)))
  on('event:pinnedMessageActionInteraction', ({ content }) => told.push(content ?? '-'))
  on('event:clearEmojiInteractions', () => told.push('x'))
  const film = new Film()
  service(SessionInteractionService).initSession(film as unknown as HTMLVideoElement, interactions)
  // `initSession` cleans up first, and that alone tells "- x".
  told = []
  return film
}

beforeEach(() => void vi.useFakeTimers())

test('reactions and pins come at their moments, and go on from wherever the film does', () => {
  const film = replay()
  film.tell('playing')
  expect(news()).toBe('-')
  vi.advanceTimersByTime(999)
  expect(news()).toBe('')
  vi.advanceTimersByTime(3001)
  expect(news()).toBe('1 T')

  film.tell('pause', 4)
  vi.advanceTimersByTime(60_000)
  film.tell('seeking', 8.5)
  film.tell('seeked')
  film.tell('canplaythrough')
  expect(news()).toBe('')
  film.tell('playing')
  // At 8500 the nearest is the heart at 8000, which is already past, so the next is the one at
  // 10000. The pin from 4000 still holds and is told again; 1500 later it is taken off.
  expect(news()).toBe('T')
  vi.advanceTimersByTime(1500)
  expect(news()).toBe('-')

  film.tell('seeking', 0)
  expect(news()).toBe('- x')
  vi.advanceTimersByTime(5000)
  film.tell('playing')
  vi.advanceTimersByTime(1000)
  film.tell('waiting', 1)
  // Waiting for data takes away the floating reactions but leaves the pin alone: the "-" is from
  // starting at 0, before any pin.
  expect(news()).toBe('- 1 x')

  service(SessionInteractionService).clean()
  expect(news()).toBe('- x')
  film.tell('playing')
  vi.advanceTimersByTime(60_000)
  expect(news()).toBe('')
})

test('on iOS the film moves once it can play through, and skips without a word of playing', () => {
  const film = replay({ isIos: true })
  film.tell('canplaythrough')
  expect(news()).toBe('')
  film.tell('waiting')
  film.tell('playing')
  vi.advanceTimersByTime(3000)
  // "playing" starts nothing here, since `waiting` has withdrawn `canPlay`; the "x" is from
  // `waiting` itself.
  expect(news()).toBe('x')
  film.tell('canplaythrough')
  vi.advanceTimersByTime(1000)
  expect(news()).toBe('- 1')

  film.tell('seeking', 7)
  film.tell('seeked')
  vi.advanceTimersByTime(1000)
  // The seek clears with "- x". Then `seeked` starts anew at 7000: the pin from 4000 comes at
  // once, and the heart at 8000 after 1000.
  expect(news()).toBe('- x T 3')

  film.tell('pause', 8)
  film.tell('seeking', 0)
  film.tell('seeked')
  film.tell('canplaythrough')
  vi.advanceTimersByTime(60_000)
  expect(news()).toBe('')
})

// In the second row both are 500 past: the first counts as nearest, so the other is next, with a
// delay of -500 that runs out at once. The last row tells not even "-", because playing returns
// early without interactions.
test.each([
  ['of two that are equally near, the earlier one counts', [heart(1, 2000), heart(2, 6000)], 4, 1999, '-'],
  ['the later of two at once is told again', [heart(1, 1000), heart(2, 1000)], 1.5, 0, '- 2'],
  ['after the last one nothing more comes', [heart(1, 1000)], 5, 60_000, '-'],
  ['without any, the film just plays', [], 0, 60_000, ''],
])('%s', (_, interactions, start, passed, expected) => {
  replay({ interactions }).tell('playing', start)
  vi.advanceTimersByTime(passed)
  expect(news()).toBe(expected)
})

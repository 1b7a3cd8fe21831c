/*
 * Checks what Home begins with and how it greets. Each row of the table lays a few changes over
 * one calm situation, so it shows just what tips the choice. The dates are fixed, so no result
 * hangs on the clock.
 */
import { expect, it } from 'vitest'
import { greetingFor } from './greeting.ts'
import { viewFor } from './homeView.ts'

const now = new Date(2027, 0, 4, 11)
const ago = (minutes: number, from = now) => new Date(+from - minutes * 60_000)
/**
 * Unchanged, this gives 'mood': nothing is rated or skipped, the feed is there and no check-in
 * waits.
 */
const calm = { now, isMoodRated: false, isRatingMood: false, hasFeed: true, hasCheckin: false }
const finished = (minutes: number) => ({ status: 'COMPLETE', finishedAt: +ago(minutes) })

// The rows with 59 and 60 minutes hold the edge: a full hour is no longer recent. At 0:10 only 40
// minutes have passed since the skip at 23:30, yet the new date alone makes it ask.
it.each([
  ['asks for the mood', {}, 'mood'],
  ['goes on to the feed once the mood is rated', { isMoodRated: true, hasCheckin: true }, 'feed'],
  ['leaves a member alone for an hour', { skippedAt: ago(59) }, 'feed'],
  ['asks again after it', { skippedAt: ago(60) }, 'mood'],
  [
    'asks anew each day',
    { now: new Date(2027, 0, 5, 0, 10), skippedAt: new Date(2027, 0, 4, 23, 30) },
    'mood',
  ],
  ['waits for the feed', { hasFeed: false }, undefined],
  ['begins with a check-in that is open', { hasCheckin: true, checkin: { status: null } }, 'checkin'],
  ['and with one that it knows nothing of', { hasCheckin: true }, 'checkin'],
  ['rests after a check-in', { hasCheckin: true, checkin: finished(30) }, 'feed'],
  ['asks for the mood long after it', { hasCheckin: true, checkin: finished(120) }, 'mood'],
  ['takes nothing out of the hand', { isRatingMood: true, isMoodRated: true, hasCheckin: true }, 'mood'],
])('%s', (_, situation, view) => expect(viewFor({ ...calm, ...situation })).toBe(view))

it('greets otherwise every day, and changes only with the part of the day', () => {
  const days = Array.from({ length: 6 }, (_, day) => new Date(2027, 0, 4 + day, 9))
  expect(new Set(days.map((day) => greetingFor(day))).size).toBe(6)
  const at = (hour: number, current?: string) => greetingFor(new Date(2027, 0, 4, hour), current)
  expect(at(11, 'GOOD_MORNING3')).toBe('GOOD_MORNING3')
  expect(at(12, 'GOOD_MORNING3')).toMatch(/^GOOD_AFTERNOON[0-4]$/)
  expect(at(17, 'GOOD_AFTERNOON1')).toMatch(/^GOOD_EVENING[0-5]$/)
})

import { expect, it } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { cleanTagText } from './cleanTagText.ts'
import { stretchBetween } from './highlights.ts'
import { reframe } from './reframing.ts'
import { equalShare, setShare } from './shares.ts'
import type { RecordingTag, ThoughtRecord } from './thought.ts'
import { isChanged } from './thoughtChanges.ts'
import { ThoughtsService } from './thoughtsService.ts'

it.each([
  [5, 8, { tagTime: 5, tagSpan: 4 }],
  [5, 2, { tagTime: 2, tagSpan: 4 }],
  [9, 10, { tagTime: 9, tagSpan: 2 }],
  [8, 12, undefined],
  [14, 9, undefined],
])('marks the words from %i to %i where none is taken', (one, other, stretch) => {
  expect(stretchBetween([{ tagTime: 11, tagSpan: 2 }], one, other)).toEqual(stretch)
})

it('puts kinder words after each marked passage, and says where both stand', () => {
  const words = 'I always fail at work every day'.split(' ')
  const highlights = [
    { tagString: 'judging', tagTypeString: 'negative', tagTime: 5, tagSpan: 2 } as const,
    { tagString: 'notsure', tagTypeString: 'negative', tagTime: 1, tagSpan: 2 } as const,
  ]
  const { text, tags, pieces } = reframe(words, highlights, { 0: 'sometimes struggle' })
  expect(text).toBe('I always fail sometimes struggle at work every day ')
  expect(tags).toEqual([
    { ...highlights[1], replaced: true },
    { tagTypeString: 'positive', tagTime: 3, tagSpan: 2 },
    { ...highlights[0], tagTime: 7 },
  ])
  expect(pieces.map(({ kind }) => kind)).toEqual([
    ...['plain', 'replaced', 'replacement', 'plain', 'plain', 'toReplace'],
  ])
})

it('shares 100 per cent, whatever is moved', () => {
  const entries = [
    { tagString: 'a', tagSpan: 100 },
    { tagString: '', tagSpan: 0 },
  ]
  const spans = () => entries.map(({ tagSpan }) => tagSpan)
  setShare(entries, entries[0]!, 30, spans())
  expect(spans()).toEqual([100, 0])

  const seen: number[][] = []
  for (const tagString of 'bcd') {
    const last = entries.at(-1)!
    last.tagString = tagString
    setShare(entries, last, equalShare(entries), spans())
    seen.push(spans())
    entries.push({ tagString: '', tagSpan: 0 })
  }
  expect(seen).toEqual([
    [50, 50],
    [33, 34, 33],
    [24, 26, 25, 25],
  ])

  // The same moves in every run.
  let seed = 7
  const random = (below: number) => (seed = (seed * 48271) % 2147483647) % below
  for (let round = 0; round < 500; round++) {
    const before = spans()
    const moved = entries[random(4)]!
    for (const share of [random(101), random(101)]) {
      setShare(entries, moved, share, before)
      expect(moved.tagSpan).toBe(share)
      expect(spans().every((span) => Number.isInteger(span) && span >= 0 && span <= 100)).toBe(true)
      expect(spans().reduce((sum, span) => sum + span)).toBe(100)
      expect(entries.at(-1)!.tagSpan).toBe(0)
    }
  }
})

it('names the traps of a tag in their own order', () => {
  const nameOf = (keys: string, type: 'positive' | 'negative' = 'negative') =>
    service(ThoughtsService).getRecordingTagDisplay(keys.split(' '), type)
  const [trap, reading] = ['THOUGHTS_EMOTIONS_CATASTROPHIZING', 'THOUGHTS_EMOTIONS_MIND_READING']
  expect(nameOf('mind_reading catastrophizing')).toBe(`${trap}, ${reading}`)
  expect(nameOf('notsure', 'positive')).toBe('NEGATIVE_THOUGHT')
  expect(nameOf('judging,personalization')).toBe('NEGATIVE_THOUGHT')
  expect(nameOf('', 'positive')).toBe('POSITIVE_THOUGHT')
})

it('takes the markup out of an answer, but no words after a heart or a smaller-than sign', () => {
  expect(cleanTagText('a&nbsp;<b>bold</b> word <')).toBe('a bold word <')
  expect(cleanTagText('My kids <3 me, in < 5 years too')).toBe('My kids <3 me, in < 5 years too')
  expect(cleanTagText('less <than this')).toBe('less ')
})

const tag = { tagString: 'It rained.\n\nI was late.', tagTypeString: 'positive', tagTime: 0 } as const
const finished = (notes: string, ...tags: RecordingTag[]): ThoughtRecord['recordings'] => ({
  event: { id: 1, type: 'event', duration: 1, recordedAt: 1, recordedAtString: '', notes, tags },
})

it.each<[string, boolean, Partial<ThoughtRecord>]>([
  ['sent to the server', false, { recordings: finished('Late', { ...tag, recordingId: 7 }) }],
  ['typed as it was', false, { drafts: { '0.0': 'Late', '1.0': '', note: tag.tagString } }],
  ['typed on', true, { drafts: { '0.0': 'Late again' } }],
  ['shortened', true, { drafts: { '0.0': 'L' } }],
  ['answered anew', true, { recordings: finished('Early', tag) }],
  ['marked elsewhere', true, { recordings: finished('Late', { ...tag, tagTime: 1 }) }],
  ['without its marks', true, { recordings: finished('Late') }],
])('knows whether a finished record was changed: %s', (_, expected, changes) => {
  const recordings = finished('Late', tag)
  const thought = { id: 1, title: '', createdAt: 1, createdAtString: '', recordings, before: recordings }
  expect(isChanged({ ...thought, ...changes })).toBe(expected)
})

import { expect, it } from 'vitest'
import { entriesOfDay, getMoodPost } from './moodPost.ts'

const post = {
  type: 'Mood',
  startDate: 'Mon Mar 02 2026 00:00:00 GMT+0000',
  numberOfDays: '7',
  data: JSON.stringify(
    ['Mon Mar 02 2026 08:00', 'Tue Mar 03 2026 00:00', 'Tue Mar 03 2026 21:00'].map((time, index) => ({
      valueInt: index + 1,
      experiencedAtStr: `${time}:00 GMT+0000`,
    })),
  ),
}

it('gives each day its own moods; what stands on the edge of two belongs to none', () => {
  const moods = getMoodPost(post)!
  const valuesOf = (day: number) => entriesOfDay(moods, day).map(({ valueInt }) => valueInt)
  expect([0, 1, 2].map(valuesOf)).toEqual([[1], [3], []])
})

it.each([
  ['another kind', { type: 'Image' }],
  ['no data', { data: undefined }],
  ['half a text', { data: '[{"valueInt":' }],
  ['no list', { data: '{"valueInt":3}' }],
  ['no start', { startDate: 'soon' }],
  ['no days', { numberOfDays: undefined }],
  ['endless days', { numberOfDays: '1e9' }],
])('draws nothing for a post with %s', (_, changes) => {
  expect(getMoodPost({ ...post, ...changes })).toBeUndefined()
})

it('leaves out what has no time, and reads the rest', () => {
  const data = JSON.stringify([null, { valueInt: 4 }, ...(JSON.parse(post.data) as object[])])
  expect(getMoodPost({ ...post, data })?.moodEntries).toHaveLength(3)
})

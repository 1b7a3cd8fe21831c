import { expect, it } from 'vitest'
import { nextTitle } from './thoughtTitle.ts'

it.each([
  ['Journal', [], 'Journal 1'],
  ['Thought Record', ['Thought Record 3', 'My Thought Record 7', 'Thought Record notes'], 'Thought Record 8'],
  ['Journal', ['Reframe 4', 'Journals 9', 'Journal 2 (draft)'], 'Journal 1'],
  // Nothing in a translated name is a pattern.
  ['Why? (.*', ['Why? (.* 2', 'Why 5'], 'Why? (.* 3'],
])('numbers %s after %j: %s', (prefix, titles, next) => {
  expect(nextTitle(prefix, titles)).toBe(next)
})

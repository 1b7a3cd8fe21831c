/*
 * Checks the three steps of mentioning somebody: finding the word at the caret, offering users for
 * it, and putting the chosen name in its place.
 */
import { expect, it } from 'vitest'
import { filterUsers, getCurrentWordRange, replaceRange } from './currentWord.ts'

it.each([
  // The bar is the caret.
  ['hi @jo|', '@jo'],
  ['hi @jo| there', '@jo'],
  ['hi @j|o there', '@jo'],
  ['line\n@jo|\tnext', '@jo'],
  ['hi @jo |', undefined],
  ['|@jo', undefined],
  ['|', undefined],
  ['(@jo|', '(@jo'],
])('finds the word before the caret of %j', (marked, word) => {
  // Only the first bar goes, so its old index is the caret in the text that remains.
  const text = marked.replace('|', '')
  const range = getCurrentWordRange(text, marked.indexOf('|'))
  expect(range && text.slice(range.start, range.end)).toBe(word)
})

it('puts a name in the place of the word and leaves the rest', () => {
  const text = 'hi @jo there'
  // The word spans 3 to 6. The blank behind it is not part of it, hence two blanks after the name.
  expect(replaceRange(text, getCurrentWordRange(text, 6)!, '@Joan ')).toBe('hi @Joan  there')
})

it.each([
  ['@', ['anna', 'Bob', 'Jo', 'Majora']],
  ['@jo', ['Majora', 'Jo']],
  ['@@jo', []],
  ['@nobody', []],
])('%s offers %j', (word, names) => {
  const users = ['Majora', 'Bob', 'Jo', 'anna'].map((nickname) => ({ nickname }))
  expect(filterUsers(users, word).map(({ nickname }) => nickname)).toEqual(names)
  expect(filterUsers([{ nickname: null }], '@n')).toEqual([])
})

/*
 * Checks the rules of single and multiple choice on short strings, where a capital letter stands
 * for a chosen option. The functions change the options in place, so each test reads its own list
 * again afterwards.
 */
import { expect, test } from 'vitest'
import { chooseAnother, chooseOne, keepFirst } from './choose.ts'

/** "AbC": A and C are chosen, b is not. */
const options = (letters: string) =>
  [...letters].map((letter) => ({ id: letter.toLowerCase(), checked: letter !== letter.toLowerCase() }))
const letters = (list: ReturnType<typeof options>) =>
  list.map(({ id, checked }) => (checked ? id.toUpperCase() : id)).join('')

test('a list with one choice keeps the first of several', () => {
  const list = options('aBcD')
  keepFirst(list)
  expect(letters(list)).toBe('aBcd')
})

test.each([
  ['abc', 1, false, 'aBc'],
  ['Abc', 1, false, 'aBc'],
  ['Abc', 0, false, 'abc'],
  ['Abc', 0, true, 'Abc'],
])('one choice: %s, a tap on option %i (keeps its choice: %s) leaves %s', (before, tapped, keeps, after) => {
  const list = options(before)
  chooseOne(list, list[tapped]!, keeps)
  expect(letters(list)).toBe(after)
})

// Choosing n clears the others, and choosing another clears n. Taking n back, as in the last row,
// touches nothing else and answers false, since n was not just chosen.
test.each([
  ['Abn', 1, 'ABn', false],
  ['ABn', 0, 'aBn', false],
  ['ABn', 2, 'abN', true],
  ['abN', 0, 'Abn', false],
  ['abN', 2, 'abn', false],
])('many choices with n for none: %s, a tap on option %i leaves %s', (before, tapped, after, isCleared) => {
  const list = options(before)
  expect(chooseAnother(list, list[tapped]!, ({ id }) => id === 'n')).toBe(isCleared)
  expect(letters(list)).toBe(after)
})

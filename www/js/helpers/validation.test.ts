/*
 * Checks which problem is reported for an entry, or none, when it is empty, unreadable or right at
 * a limit. Where an entry breaks several rules, the rows also fix which one comes first.
 */
import { expect, test } from 'vitest'
import { dateProblem, numberProblem, readDate, textProblem } from './validation.ts'

test.each([
  ['', { isRequired: true, min: 3 }, 'required'],
  ['', { min: 3 }, 'min'],
  ['', {}, undefined],
  ['ab', { min: 3 }, 'min'],
  ['a'.repeat(100), { max: 100 }, undefined],
  ['a'.repeat(101), { max: 100 }, 'max'],
])('the text "%s" within %o: %s', (text, limits, problem) => {
  expect(textProblem(text, limits)).toBe(problem)
})

// `undefined` counts as 0 and so falls below 2, while NaN passes both comparisons and fails only
// when required. A `min` of 0 is no limit here, so -1 passes.
test.each([
  [undefined, { isRequired: true }, 'required'],
  [undefined, { min: 2 }, 'min'],
  [0, { isRequired: true }, undefined],
  [-1, { min: 0, max: 10 }, undefined],
  [11, { min: 0, max: 10 }, 'max'],
  [NaN, { min: 2 }, undefined],
  [NaN, { isRequired: true }, 'required'],
])('the number %s within %o: %s', (number, limits, problem) => {
  expect(numberProblem(number, limits)).toBe(problem)
})

// The limit itself is excluded: midnight of the same day gives `maxDate`, one millisecond later
// lets the day pass.
test.each([
  ['', {}, undefined],
  ['', { isRequired: true }, 'required'],
  ['01/31/19', {}, 'mask'],
  ['01/31/1990', {}, undefined],
  ['02/29/2000', {}, undefined],
  ['02/30/1990', {}, 'validDate'],
  ['13/45/2020', { maxValidDate: '2020-01-01' }, 'validDate'],
  ['12/31/1899', {}, 'validDate'],
  ['06/15/2007', { maxValidDate: '2007-06-15T00:00:00.001Z' }, undefined],
  ['06/15/2007', { maxValidDate: '2007-06-15T00:00:00.000Z' }, 'maxDate'],
  ['06/16/2007', { maxValidDate: new Date('2007-06-15T18:00:00Z') }, 'maxDate'],
])('the date "%s" within %o: %s', (text, limits, problem) => {
  expect(dateProblem(text, limits)).toBe(problem)
})

test('a typed day begins at midnight UTC', () => {
  expect(readDate('01/31/1990')).toBe(Date.UTC(1990, 0, 31))
})

import { expect, it } from 'vitest'
import { headingForm } from './headingForm.ts'

it.each([
  ['H2', 'medium', 2],
  ['H4', 'xsmall', 4],
  [undefined, 'large', 1],
  ['H5', 'large', 5],
  ['H0', 'large', 1],
  ['big', 'large', 1],
])('shows a heading of %s as %s, at level %d', (fontSize, size, level) => {
  expect(headingForm(fontSize)).toEqual({ size, level })
})

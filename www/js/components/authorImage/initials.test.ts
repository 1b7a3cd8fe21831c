import { expect, test } from 'vitest'
import { initials } from './initials.ts'

test.each([
  ['Ana Ruiz', 'AR'],
  ['Dr. Noa de la Cruz', 'NC'],
  ['Ines R.', 'I'],
  ['robin', 'R'],
  ['Élodie Łukasz', 'ÉŁ'],
  ['😀 party', 'P'],
  ['', ''],
])('the initials of "%s" are "%s"', (name, expected) => {
  expect(initials(name)).toBe(expected)
})

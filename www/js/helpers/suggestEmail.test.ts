/*
 * Checks which typed domains get a correction and which are left alone.
 */
import { expect, it } from 'vitest'
import { suggestEmail } from './suggestEmail.ts'

// `hotmail.de` is measured only against the listed `.de` domains, each more than two slips away,
// and `de` is no mistyped ending, so nothing is suggested.
it.each([
  ['robin@gmial.com', 'robin@gmail.com'],
  ['robin@gmail.con', 'robin@gmail.com'],
  ['robin@hotmal.com', 'robin@hotmail.com'],
  ['Robin.Lee@Yaho.com', 'Robin.Lee@yahoo.com'],
  ['robin@gmail.co', 'robin@gmail.com'],
  ['robin@hotmial.fr', 'robin@hotmail.fr'],
  ['robin@my-firm.con', 'robin@my-firm.com'],
  ['robin@gmail.com', undefined],
  ['robin@ymail.com', undefined],
  ['robin@gmx.de', undefined],
  ['robin@hotmail.de', undefined],
  ['robin@yahoo.com.mx', undefined],
  ['robin@example.org', undefined],
  ['robin@lake.fm', undefined],
])('%s → %s', (typed, meant) => expect(suggestEmail(typed)).toBe(meant))

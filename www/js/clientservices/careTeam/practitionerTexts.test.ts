import { afterEach, expect, it, vi } from 'vitest'
import type { Practitioner } from './careTeam.ts'
import { availability, getConnectionName, practitionerName } from './practitionerTexts.ts'

afterEach(() => vi.useRealTimers())

it.each([
  ['Ines Duarte', { firstName: 'Ines', lastName: 'Duarte', displayFullName: true }],
  ['Ines D.', { firstName: 'Ines', lastName: 'Duarte', displayFullName: false }],
  ['Ines', { firstName: 'Ines', lastName: '', displayFullName: true }],
])('shows %s', (name, practitioner) => {
  expect(practitionerName(practitioner)).toBe(name)
})

it.each([
  ['Stillwater', { fullName: 'Ines Duarte', organization: { id: 1, organizationName: 'Stillwater' } }],
  ['Ines Duarte', { fullName: 'Ines Duarte' }],
  ['Ines D.', { firstName: 'Ines', lastName: 'Duarte' }],
])('connects the member with %s', (name, practitioner) => {
  expect(getConnectionName(practitioner as Practitioner)).toBe(name)
})

it.each([
  [undefined, 'NO_AVAILABILITY'],
  [new Date(2027, 2, 1), 'IN_THE_NEXT_2_DAYS'],
  [new Date(2027, 2, 12, 23, 59), 'IN_THE_NEXT_2_DAYS'],
  [new Date(2027, 2, 13), 'IN_THE_NEXT_7_DAYS'],
  [new Date(2027, 2, 17, 23, 59), 'IN_THE_NEXT_7_DAYS'],
  [new Date(2027, 2, 25).getTime() - 1, 'IN_THE_NEXT_2_WEEKS'],
  // The clocks have changed meanwhile.
  [new Date(2027, 2, 25).toISOString(), 'IN_THE_NEXT_MONTH'],
])('tells of a first free time at %s: %s', (firstFree, key) => {
  vi.useFakeTimers({ now: new Date(2027, 2, 10, 16, 30) })
  expect(availability(firstFree)).toBe(key)
})

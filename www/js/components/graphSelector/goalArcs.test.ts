import { expect, it } from 'vitest'
import { goalArcs } from './goalArcs.ts'

const toReach = { goalOrdinal: 6, goalMinimized: false }
const notToPass = { goalOrdinal: 2, goalMinimized: true }

it.each([
  ['nothing chosen', toReach, undefined, ['0-6 (missed)', '6-10 (open)']],
  ['short of the goal', toReach, 3, ['0-4 missed', '4-6 (missed)', '6-10 (open)']],
  ['the goal', toReach, 6, ['0-6 missed', '6-7 met', '7-10 (open)']],
  ['all', toReach, 9, ['0-6 missed', '6-10 met']],
  ['within the limit', notToPass, 1, ['0-2 met', '2-3 (open)', '3-10 (missed)']],
  ['the limit', notToPass, 2, ['0-3 met', '3-10 (missed)']],
  ['too much', notToPass, 4, ['0-3 met', '3-5 missed', '5-10 (missed)']],
])('shows %s', (_, goal, chosen, arcs) => {
  const found = goalArcs(10, goal, chosen).map(({ from, to, kind, isFaint }) => {
    return `${Math.round(from * 10)}-${Math.round(to * 10)} ${isFaint ? `(${kind})` : kind}`
  })
  expect(found).toEqual(arcs)
})

/*
 * Checks the geometry of the ring without a canvas: directions become shares of the circle, shares
 * become steps, and a step becomes the place of the handle.
 */
import { expect, it } from 'vitest'
import { middleOf, pointAt, positionOf, RING, startOf, stepAt } from './ring.ts'

it.each([
  { point: [0, -1], position: 0, step: 0 },
  { point: [1, 0], position: 0.25, step: 1 },
  { point: [0, 1], position: 0.5, step: 3 },
  { point: [-1, 0], position: 0.75, step: 5 },
  { point: [-0.001, -1], position: 1, step: 6 },
  // The very middle has no direction.
  { point: [0, 0], position: 0.25, step: 1 },
])('finds what lies at $point', ({ point: [x, y], position, step }) => {
  const found = positionOf(x!, y!)
  expect(found).toBeCloseTo(position, 3)
  // Just left of the top the share is about 0.9998; times 7 that is 6.999, so step 6.
  expect(stepAt(found, 7)).toBe(step)
})

// The way through sine, cosine and arctangent can end a hair below the border; the 1e-9 in stepAt
// makes up for it.
it('gives a border to the later step, on scales of any length', () => {
  for (const steps of [2, 3, 5, 7, 9, 10, 13]) {
    for (let step = 0; step < steps; step++) {
      const { x, y } = pointAt(step / steps)
      expect(stepAt(positionOf(x - RING.middle, y - RING.middle), steps), `${step} of ${steps}`).toBe(step)
    }
  }
})

it('starts at the top without a value and for the first one, else in the middle of a step', () => {
  // Step 0 counts like no value; step 3 gives 3.5 / 7 = 0.5.
  expect([undefined, 0, 3].map((step) => startOf(step, 7))).toEqual([0, 0, 0.5])
  expect(middleOf(1, 7) * 360).toBeCloseTo(77.14, 2)
})

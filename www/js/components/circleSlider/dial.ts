import { positionOf } from '../ringSelector/ring.ts'

export const HIGHEST = 10

/** From easy to hard, by value. */
export const DIAL_COLORS = [
  ...['#1bc88c', '#52c682', '#98c473', '#dcc265', '#ffbb60', '#ffab66'],
  ...['#ff9e6a', '#ff8f6e', '#ff836d', '#ff766b', '#ff6c6b'],
] as const

/** In shares of the circle: the dial begins at its lower left and leaves a quarter open below. */
const START = 0.625
const ARC = 0.75

/** Where a value lies on the ring, also one between two steps. */
export const positionAt = (value: number) => START + (ARC * value) / HIGHEST

/** The value that lies in the direction of a point seen from the middle. None in the gap. */
export function valueAt(x: number, y: number) {
  if (x === 0 && y === 0) return undefined
  const share = ((positionOf(x, y) - START + 1 + 1e-9) % 1) / ARC
  return share > 1 + 1e-6 ? undefined : Math.min(share, 1) * HIGHEST
}

import { expect, it } from 'vitest'
import { heartFill } from './heartFill.ts'

it.each([
  [0, 0, 0],
  [1, 11, 5],
  [1, 3, 30],
  [2, 3, 60],
  [3, 3, 100],
])('%i of %i goals fill the heart to %i%%', (met, all, percent) => expect(heartFill(met, all)).toBe(percent))

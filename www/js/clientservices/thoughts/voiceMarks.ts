import type { VoiceMark } from './thought.ts'

/** What the member has done with a spoken thought so far. It outlives a look at the help. */
export interface ReplayState {
  /** Heard to the end, which opens the way on. */
  finishedPlaying: boolean
  marks: VoiceMark[]
  /** In seconds. */
  position: number
}

/** In pixels: so near to a mark, a finger means it. */
const REACH = 10
/** In pixels: a mark is a line of 5, in the middle of which it was made. */
const LEAD = 2
export const MARK_WIDTH = 4.9

/** The mark that a place on the waves belongs to. `pixel`: the seconds that one of them stands for. */
export function closestMark(marks: readonly VoiceMark[], time: number, pixel: number) {
  const distanceOf = ({ tagTime }: VoiceMark) => Math.abs(tagTime - time)
  const near = marks.filter((mark) => !mark.positive && distanceOf(mark) < REACH * pixel)
  return time > 0 ? near.sort((one, other) => distanceOf(one) - distanceOf(other))[0] : undefined
}

/** Where the line of a mark begins: that is its time. */
export const markTime = (time: number, pixel: number) => Math.max(0, time - LEAD * pixel)

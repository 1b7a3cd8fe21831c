import type { RecordingTag } from './thought.ts'

/** A stretch of words that is marked: the first of them and how many. */
export interface Stretch {
  tagTime: number
  tagSpan?: number
}

const covers = ({ tagTime, tagSpan = 1 }: Stretch, word: number) =>
  word >= tagTime && word < tagTime + tagSpan

export const stretchAt = <S extends Stretch>(stretches: readonly S[], word: number) =>
  stretches.find((stretch) => covers(stretch, word))

/** From one word to another, in either direction; nothing when a word between them is taken. */
export function stretchBetween(taken: readonly Stretch[], one: number, other: number): Stretch | undefined {
  const [first, last] = [Math.min(one, other), Math.max(one, other)]
  for (let word = first; word <= last; word++) if (stretchAt(taken, word)) return undefined
  return { tagTime: first, tagSpan: last - first + 1 }
}

export const inOrder = <S extends Stretch>(stretches: readonly S[]) =>
  [...stretches].sort((one, other) => one.tagTime - other.tagTime)

/** Single blanks part the words, and nothing else does. */
export const wordsOf = (text = '') => text.split(' ')

/** The words of a stretch. Without a length there are none. */
export function passage(text: string | undefined, { tagTime, tagSpan }: Partial<RecordingTag> = {}) {
  if (tagTime === undefined || !tagSpan) return ''
  return wordsOf(text)
    .slice(tagTime, tagTime + tagSpan)
    .join(' ')
}

import { inOrder } from './highlights.ts'
import type { RecordingTag } from './thought.ts'

/** A word, a marked passage or the kinder words that follow it. */
export interface Piece {
  text: string
  kind: 'plain' | 'toReplace' | 'replaced' | 'replacement'
  /** Which of the marked passages it belongs to. */
  ordinal: number
}

/**
 * Puts kinder words after each marked passage of a text. The tags say where the passages and those words stand
 * in the new text, which ends with a blank.
 */
export function reframe(
  words: readonly string[],
  highlights: readonly RecordingTag[],
  rewordings: Readonly<Record<number, string>>,
) {
  const pieces: Piece[] = []
  const tags: RecordingTag[] = []
  const composed: string[] = []
  const add = (piece: Piece) => {
    pieces.push(piece)
    const tagTime = composed.length
    composed.push(...piece.text.split(' '))
    return tagTime
  }
  const addPlain = (from: number, to: number) =>
    words.slice(from, to).forEach((text) => add({ text, kind: 'plain', ordinal: -1 }))

  let next = 0
  inOrder(highlights).forEach((highlight, ordinal) => {
    const end = highlight.tagTime + (highlight.tagSpan ?? 1)
    const rewording = rewordings[ordinal]
    addPlain(next, highlight.tagTime)
    const text = words.slice(highlight.tagTime, end).join(' ')
    const kind = rewording ? 'replaced' : 'toReplace'
    const { tagString, tagTypeString, tagSpan } = highlight
    const tag = { tagString, tagTypeString, tagSpan, tagTime: add({ text, kind, ordinal }) }
    tags.push(rewording ? { ...tag, replaced: true } : tag)
    if (rewording) {
      const tagTime = add({ text: rewording, kind: 'replacement', ordinal })
      tags.push({ tagTypeString: 'positive', tagTime, tagSpan: rewording.split(' ').length })
    }
    next = end
  })
  addPlain(next, words.length)
  return { pieces, tags, text: `${composed.join(' ')} ` }
}

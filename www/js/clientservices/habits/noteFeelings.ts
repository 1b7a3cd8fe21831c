/** A tag with attributes, if it has any. "slept <4 h, pain >6" has none. */
const TAG = /<\/?[a-z][a-z\d]*(\s+[\w-]+=("[^"]*"|'[^']*'|[^\s"'<>]+))*\s*\/?>/gi

/** The note as it is kept: notes that were written elsewhere may bring markup along. */
export function withoutMarkup(note: string) {
  return note.replaceAll('&nbsp;', '').replace(TAG, '')
}

/** Feelings that the member has marked with a "#": "I feel #Tired" names "tired". */
export function hashtagsIn(note: string) {
  const words = note
    .split(/\s+/)
    .filter((piece) => piece.startsWith('#'))
    .map((piece) => piece.replace(/[^\p{L}\p{M}\p{N}_]/gu, '').toLowerCase())
  return [...new Set(words)].filter(Boolean)
}

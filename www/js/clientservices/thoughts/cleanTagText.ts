/**
 * Without markup: it takes everything with it up to the next closing bracket, or to the end. Only a letter or a
 * sign of markup begins it, so that a heart (<3) costs nobody the rest of their words.
 */
export function cleanTagText(text: string) {
  return text.replaceAll('&nbsp;', ' ').replace(/<[a-z/!?][^>]*(>|$)/gi, '')
}

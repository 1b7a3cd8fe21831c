/** Without markup: a bracket takes everything with it up to the next one that closes, or to the end. */
export function cleanTagText(text: string) {
  return text.replaceAll('&nbsp;', ' ').replace(/<[^>]+(>|$)/g, '')
}

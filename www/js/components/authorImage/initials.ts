/** "Ana Ruiz" is AR, "Dr. Noa de la Cruz" is NC, "robin" is R. */
export function initials(name = '') {
  const words = name.split(/\s+/).filter((word) => /^[\p{L}\p{N}]/u.test(word) && !word.endsWith('.'))
  const letters = [words[0], words.length > 1 ? words.at(-1) : ''].map((word = '') => [...word][0] ?? '')
  return letters.join('').toUpperCase()
}

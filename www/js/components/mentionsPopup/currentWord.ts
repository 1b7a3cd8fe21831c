/** Where a word begins, and where the blank behind it stands. */
export interface WordRange {
  start: number
  end: number
}

const isBlank = (character: string) => /\s/.test(character)

/** The word right before the caret. Nothing where a blank stands there, or nothing at all. */
export function getCurrentWordRange(text: string, caret: number): WordRange | undefined {
  const before = caret - 1
  if (before < 0 || before >= text.length || isBlank(text[before]!)) return undefined
  let [start, end] = [before, before]
  while (start > 0 && !isBlank(text[start - 1]!)) start--
  while (end < text.length && !isBlank(text[end]!)) end++
  return { start, end }
}

export function replaceRange(text: string, { start, end }: WordRange, replacement: string) {
  return text.slice(0, start) + replacement + text.slice(end)
}

/** Everybody by name for "@" alone; otherwise those whose names hold the letters behind it, in their own order. */
export function filterUsers<User extends { nickname?: string | null }>(
  users: readonly User[],
  searchString: string,
): User[] {
  const wanted = searchString.replace('@', '').toLowerCase()
  const nameOf = ({ nickname }: User) => (nickname ?? '').toLowerCase()
  if (wanted) return users.filter((user) => nameOf(user).includes(wanted))
  return [...users].sort((one, other) => nameOf(one).localeCompare(nameOf(other)))
}

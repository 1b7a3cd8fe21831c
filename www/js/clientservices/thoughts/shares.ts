/** One of several causes, with its share in per cent. */
export interface Share {
  tagString: string
  tagSpan: number
}

/**
 * Gives one entry another share; the others make room. They start from the shares they had when the change
 * began, so that a slider that goes back and forth leaves no trace. What has no text keeps its share. The sum
 * stays what it was.
 */
export function setShare(
  entries: readonly Share[],
  changed: Share,
  share: number,
  before: readonly number[],
) {
  // A single cause has it all.
  if (entries.length === 2 && !entries[1]!.tagString) return
  entries.forEach((entry, index) => (entry.tagSpan = before[index] ?? entry.tagSpan))
  const fixed = new Set(entries.filter(({ tagString }) => !tagString))

  let outOfRange: Share | undefined = changed
  let wanted = share
  while (outOfRange) {
    const entry = outOfRange
    fixed.add(entry)
    const others = entries.filter((other) => !fixed.has(other))
    const given = entry.tagSpan - wanted
    entry.tagSpan = wanted
    const each = Math.trunc(given / (others.length || 1))
    others.forEach((other, index) => (other.tagSpan += index ? each : given - each * (others.length - 1)))
    outOfRange = entries.find(({ tagSpan }) => tagSpan < 0 || tagSpan > 100)
    wanted = outOfRange && outOfRange.tagSpan > 100 ? 100 : 0
  }
}

/** What each would have if all had the same. */
export const equalShare = (entries: readonly Share[]) => Math.trunc(100 / entries.length)

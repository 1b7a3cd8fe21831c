/** Counts how often something happened for a key, and says when that was too often. */
export function limit(most: number, minutes: number) {
  const times = new Map<string, number[]>()
  const recent = (key: string) =>
    (times.get(key) ?? []).filter((time) => time > Date.now() - minutes * 60_000)
  return {
    isReached: (key: string) => recent(key).length >= most,
    count: (key: string) => void times.set(key, [...recent(key), Date.now()]),
    forget: (key: string) => void times.delete(key),
  }
}

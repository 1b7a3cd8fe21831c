const DAY = 24 * 60 * 60 * 1000

/** What the app stores of a member who has rated mood, sleep, exercise and stress every day, newest day first. */
export function yearsOfEntries(years: number) {
  const days = Array.from({ length: years * 365 }, (_, index) => {
    const experiencedAt = Date.now() - index * DAY
    const entries = [1, 2, 3, 19].map((habitId) => {
      const id = 4 * index + habitId
      const habitValueId = habitId * 100 + (index % 7)
      const habitDataNotes = { notes: `A walk by the lake did me good today, at last. ${id}` }
      const experiencedAtStr = new Date(experiencedAt).toISOString()
      const entry = { id, habitId, habitValueId, experiencedAt, experiencedAtStr, recordedAt: experiencedAt }
      return [habitId, [{ ...entry, habitSubValueIds: [], habitDataNotes, valueInt: 3, valueString: 'Good' }]]
    })
    return [new Date(experiencedAt).toISOString().slice(0, 10), Object.fromEntries(entries)]
  })
  return JSON.stringify(Object.fromEntries(days))
}

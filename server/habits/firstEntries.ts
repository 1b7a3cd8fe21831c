import { run } from '../ground/database.ts'
import { MOOD } from './catalogue.ts'
import { keepFeeling } from './feelings.ts'
import { trackedHabits } from './trackedHabits.ts'

/** Steps of the mood scale, 0 is the best: three weeks that go up and down and end better than they began. */
const moods = [4, 5, 4, 3, 3, 4, 2, 3, 4, 5, 3, 2, 3, 2, 1, 2, 3, 2, 1, 2]
const sleep = [5, 6, 6, 7, 5, 6, 8, 7, 6, 5, 7, 8, 7, 7, 8, 7, 6, 8, 8, 7]
const notes = new Map([
  [9, 'Slept badly and argued with my sister.'],
  [14, 'Long walk by the river. That helped.'],
])
/** By the first words of the note that they go with. */
const feelings = { Slept: ['Tired', 'Irritated'], Long: ['Calm', 'Grateful'] }

/** One mood and one night a day, up to yesterday: today is the member's own. */
export function fillWeeks(memberId: number) {
  evenings().forEach((time, index) => {
    const mood = moods[index]!
    run`INSERT INTO habitEntries (memberId, habitId, habitValueId, experiencedAt, recordedAt, notes)
      VALUES (${memberId}, ${MOOD}, ${MOOD * 100 + mood}, ${time}, ${time}, ${notes.get(index)}),
        (${memberId}, 2, ${200 + sleep[index]!}, ${time}, ${time}, NULL)`
  })
}

/** How far the other habits were from their goals; a few days were left out. */
const distances = [0, -1, 1, 0, undefined, -2, 1, 0, 2, -1, 0]

/** Every evening of the same weeks, but mood and sleep, which `fillWeeks` tells. */
export function fillOtherHabits(memberId: number) {
  const others = trackedHabits(memberId).filter(({ id }) => id !== MOOD && id !== 2)
  for (const [index, evening] of evenings().entries()) {
    for (const { id, goalOrdinal, habitValues } of others) {
      const distance = distances[(index * 3 + id) % distances.length]
      if (distance === undefined) continue
      const step = Math.min(Math.max(goalOrdinal + distance, 0), habitValues.length - 1)
      run`INSERT INTO habitEntries (memberId, habitId, habitValueId, experiencedAt, recordedAt)
        VALUES (${memberId}, ${id}, ${habitValues[step]!.id}, ${evening}, ${evening})`
    }
  }
}

/** The last of them is yesterday's. */
function evenings() {
  return moods.map((_, index) => {
    const evening = new Date()
    evening.setDate(evening.getDate() - moods.length + index)
    return evening.setHours(19, 30, 0, 0)
  })
}

export function addFeelings(memberId: number) {
  for (const [beginning, words] of Object.entries(feelings)) {
    const ids = words.map((valueString) => keepFeeling(memberId, { valueString }).id)
    run`UPDATE habitEntries SET habitSubValueIds = ${JSON.stringify(ids)}
      WHERE memberId = ${memberId} AND notes LIKE ${`${beginning}%`}`
  }
}

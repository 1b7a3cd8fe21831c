import { run } from '../ground/database.ts'
import { MOOD } from './catalogue.ts'
import { keepFeeling } from './feelings.ts'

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
  moods.forEach((mood, index) => {
    const evening = new Date()
    evening.setDate(evening.getDate() - moods.length + index)
    evening.setHours(19, 30, 0, 0)
    const time = evening.getTime()
    run`INSERT INTO habitEntries (memberId, habitId, habitValueId, experiencedAt, recordedAt, notes)
      VALUES (${memberId}, ${MOOD}, ${MOOD * 100 + mood}, ${time}, ${time}, ${notes.get(index)}),
        (${memberId}, 2, ${200 + sleep[index]!}, ${time}, ${time}, NULL)`
  })
}

export function addFeelings(memberId: number) {
  for (const [beginning, words] of Object.entries(feelings)) {
    const ids = words.map((valueString) => keepFeeling(memberId, { valueString }).id)
    run`UPDATE habitEntries SET habitSubValueIds = ${JSON.stringify(ids)}
      WHERE memberId = ${memberId} AND notes LIKE ${`${beginning}%`}`
  }
}

import { run } from '../ground/database.ts'
import { MOOD } from './catalogue.ts'
import { keepFeeling } from './feelings.ts'
import { trackedHabits } from './trackedHabits.ts'

const DAYS = 183
const SLEEP = 2

/** Some days before today: the mood (0 is the best), what was going on, and how it felt. */
const notes: Record<number, { mood: number; text: string; feelings: string[] }> = {
  1: {
    mood: 1,
    text: 'Lunch with the others. I stayed longer than I thought I would.',
    feelings: ['Proud', 'Tired'],
  },
  3: { mood: 1, text: 'Long walk by the river. That helped.', feelings: ['Calm', 'Grateful'] },
  6: { mood: 4, text: 'Slept badly and argued with my sister.', feelings: ['Tired', 'Irritated'] },
  11: { mood: 0, text: 'Choir practice. Sang the low part alone!', feelings: ['Happy'] },
  19: { mood: 4, text: 'Everything at work came at once.', feelings: ['Stressed'] },
  34: { mood: 2, text: 'First snow. Stood at the window for a while.', feelings: ['Calm'] },
  58: { mood: 5, text: 'Could not get up before noon.', feelings: ['Sad', 'Tired'] },
  90: { mood: 2, text: 'The new flat is starting to feel like mine.', feelings: ['Hopeful'] },
  171: { mood: 5, text: 'Do not know what to write. Not a good week.', feelings: ['Lonely'] },
}

/**
 * Half a year that goes up and down and ends better than it began: moods and nights up to yesterday. Today is the member's own. It is the same each time.
 */
export function addFirstEntries(memberId: number) {
  for (let ago = DAYS; ago > 0; ago--) {
    const add = (habitId: number, step: number, hour: number, note?: string) => {
      const time = timeOf(ago, hour)
      run`INSERT INTO habitEntries (memberId, habitId, habitValueId, experiencedAt, recordedAt, notes)
        VALUES (${memberId}, ${habitId}, ${habitId * 100 + step}, ${time}, ${time}, ${note})`
    }
    const drift = 2.6 - 2 * (1 - ago / DAYS) + 1.2 * Math.sin(ago / 8) + 0.6 * Math.sin(ago * 2.1)
    const moodAt = (hour: number) => Math.round(Math.min(Math.max(drift + Math.sin(ago + hour), 0), 6))
    // Some days are skipped, on others there is more to say.
    if (ago % 13 !== 7) add(MOOD, notes[ago]?.mood ?? moodAt(19), 19.5, notes[ago]?.text)
    if (ago % 3 === 0) add(MOOD, moodAt(8), 8.2)
    if (ago % 7 === 2) add(MOOD, moodAt(13), 13.4)
    add(SLEEP, Math.round(7.4 - drift / 2 + Math.sin(ago * 1.7)), 7.5)
  }
}

function timeOf(ago: number, hour: number) {
  const time = new Date()
  time.setDate(time.getDate() - ago)
  return time.setHours(Math.floor(hour), (hour % 1) * 60, 0, 0)
}

/** How far the other habits were from their goals; a few days were left out. */
const distances = [0, -1, 1, 0, undefined, -2, 1, 0, 2, -1, 0]

/** Every evening of the same time, but mood and sleep, which `addFirstEntries` tells. */
export function fillOtherHabits(memberId: number) {
  const others = trackedHabits(memberId).filter(({ id }) => id !== MOOD && id !== 2)
  for (let ago = DAYS; ago > 0; ago--) {
    const evening = timeOf(ago, 18)
    for (const { id, goalOrdinal, habitValues } of others) {
      const distance = distances[(ago * 3 + id) % distances.length]
      if (distance === undefined) continue
      const step = Math.min(Math.max(goalOrdinal + distance, 0), habitValues.length - 1)
      run`INSERT INTO habitEntries (memberId, habitId, habitValueId, experiencedAt, recordedAt)
        VALUES (${memberId}, ${id}, ${habitValues[step]!.id}, ${evening}, ${evening})`
    }
  }
}

export function addFeelings(memberId: number) {
  for (const { text, feelings } of Object.values(notes)) {
    const ids = feelings.map((valueString) => keepFeeling(memberId, { valueString }).id)
    run`UPDATE habitEntries SET habitSubValueIds = ${JSON.stringify(ids)}
      WHERE memberId = ${memberId} AND notes = ${text}`
  }
}

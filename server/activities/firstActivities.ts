import { setPreferences } from '../account/preferences.ts'
import { run } from '../ground/database.ts'

const DAYS = 180

/** What was last done so many days ago, how often it is done, and at which hour. */
const done: [last: number, every: number, hour: number, name: string, metadata?: object][] = [
  [2, 4, 21, 'COMPLETED_CALM_BREATHE'],
  [5, 13, 22, 'COMPLETED_BEDTIME'],
  [1, 9, 20, 'COMPLETED_JOURNAL'],
  [6, 29, 17, 'COMPLETED_TRAPS_THOUGHT_RECORD'],
  [3, 15, 18, 'COMPLETED_EXPERIMENT'],
  [4, 31, 12, 'ADD_PICTURE_TO_HOPE_FEED'],
  [9, 60, 16, 'COMPLETED_COLLECTION', { title: 'Sleep well' }],
]

/** Half a year of the first member, up to yesterday, with a streak that can go on today. */
export function addFirstActivities(memberId: number) {
  for (const [last, every, hour, name, metadata] of done) {
    for (let ago = last; ago <= DAYS; ago += every) {
      run`INSERT INTO activities (memberId, name, recordedAt, metadata)
        VALUES (${memberId}, ${name}, ${+dateOf(ago, hour)}, ${metadata && JSON.stringify(metadata)})`
    }
  }
  // Day strings are those of the phone's zone: here, that of this machine.
  const yesterday = new Intl.DateTimeFormat('sv-SE').format(dateOf(1, 12))
  setPreferences(memberId, [
    { preference: 'engagement_streak_count', value: '6' },
    { preference: 'last_completed_engagement_date', value: yesterday },
    // The tools have introduced themselves long ago.
    ...['goals', 'habits', 'hope', 'relax', 'rethink'].map((tool) => ({
      preference: `completed_${tool}_intro`,
      value: 'true',
    })),
  ])
}

function dateOf(ago: number, hour: number) {
  const date = new Date()
  date.setDate(date.getDate() - ago)
  date.setHours(hour, (ago * 7) % 60, 0, 0)
  return date
}

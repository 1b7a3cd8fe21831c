import { Service } from '../../foundation/reactive.ts'
import { thoughtActivities, type ThoughtActivity, type ThoughtActivityKey } from './thoughtActivities.ts'

/** What the thought screens share, and the kinds of thought records. */
export class ThoughtsService extends Service {
  getThoughtActivities(): Record<ThoughtActivityKey, ThoughtActivity> {
    return thoughtActivities
  }

  getActivityByName(name: string): ThoughtActivity | undefined {
    const key = name === 'gratitude-journal' ? 'gratitude' : name
    return Object.hasOwn(thoughtActivities, key) ? thoughtActivities[key as ThoughtActivityKey] : undefined
  }
}

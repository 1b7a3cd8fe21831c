import { broadcast, once } from '../../foundation/events.ts'
import { Service } from '../../foundation/reactive.ts'
import { hasText, keyOrText, t, textOr } from '../../texts.ts'
import { RELAX_EXERCISE_MAP } from '../relax/exerciseTitles.ts'
import type { Meditation, RelaxExercise } from '../relax/meditation.ts'
import { thoughtActivities } from '../thoughts/thoughtActivities.ts'
import type { ActivityType } from './activity.ts'
import { fixedActivities } from './fixedActivities.ts'

declare module '../../appEvents.ts' {
  interface AppEvents {
    /** The exercises of the server's catalogue count as activities now. */
    'event:setMeditationActivities': undefined
  }
}

const OWN_EXERCISES = [
  'COMPLETED_BREATHING',
  'COMPLETED_UNGUIDED_MEDITATION',
  'COMPLETED_POSITIVE_VISUALIZATION',
]

/** The catalogue of everything that a member can complete. */
export class ActivityCatalogue extends Service {
  /** By name. Copy an entry before you change it. */
  readonly activities = fixedActivities()
  readonly thoughtActivities = thoughtActivities

  getActivityById(id?: number) {
    // Of two with one id the later one counts.
    return id === undefined ? undefined : Object.values(this.activities).findLast((entry) => entry.id === id)
  }

  getIdForActivity(name: unknown) {
    return typeof name === 'string' ? this.activities[name]?.id : undefined
  }

  getActivitiesByType(type: ActivityType) {
    return Object.values(this.activities).filter((entry) => entry.type === type)
  }

  getCategoryForActivity(name: string): ActivityType | undefined {
    return this.isCollectionActivity(name) ? 'collection' : this.activities[name]?.type
  }

  getDisplayForActivity(name: string) {
    const { displayKey = '', title = '' } = this.activities[name] ?? {}
    return textOr(displayKey, title)
  }

  /** What the member did in a collection, from the history. */
  getTranslatedCollectionActivity(name: string, title: string | null = '') {
    if (!this.isCollectionActivity(name)) return title ?? ''
    const isTitleAKey = /_(THOUGHT_COMPLETED|HOPE_POSTED|TOOLKIT_COMPLETED)$/.test(name)
    if (isTitleAKey) return keyOrText(title ?? '')
    return hasText(name) ? t(name, { name: title ?? '' }) : name
  }

  isHopePost(id?: number) {
    return [36, 37, 38, 68].includes(id ?? 0)
  }

  setMeditationActivities(meditations: Meditation[]) {
    for (const meditation of meditations) {
      if (meditation.activity) this.activities[meditation.activity.activity] = exerciseOf(meditation)
    }
    broadcast('event:setMeditationActivities')
  }

  onceMeditationActivitiesSet(run: () => void) {
    if (this.getActivitiesByType('relax').length > 0) run()
    else once('event:setMeditationActivities', run)
  }

  private isCollectionActivity(name: string) {
    return this.activities.collection!.relatedActivities!.includes(name)
  }
}

function exerciseOf({ id: meditationId, image, activity, ...content }: Meditation): RelaxExercise {
  const name = activity!.activity
  return {
    ...content,
    id: activity!.id,
    name,
    activity: name,
    type: 'relax',
    actionClass: 'meditation',
    actionTitle: name,
    isSkillActivity: true,
    meditationId,
    exercise: RELAX_EXERCISE_MAP[name],
    meditation: !OWN_EXERCISES.includes(name),
    imageUrl: image,
    preferences: content.preferences ?? [],
  }
}

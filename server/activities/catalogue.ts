import { fixedActivities } from '../../www/js/clientservices/activities/fixedActivities.ts'
import { RELAX_EXERCISE_MAP } from '../../www/js/clientservices/relax/exerciseTitles.ts'

const known = new Map(Object.values(fixedActivities()).map((activity) => [activity.name, activity]))
/** Only this exercise is known to the app by its id. */
const QUIET_TIME = { name: 'COMPLETED_UNGUIDED_MEDITATION', id: 10 }
Object.keys(RELAX_EXERCISE_MAP).forEach((name, index) => {
  const id = name === QUIET_TIME.name ? QUIET_TIME.id : 101 + index
  known.set(name, { name, id, type: 'relax' })
})

/** What counts as an activity, by its name. The app and the server have the same list. */
export function activityNamed(name: string) {
  return known.get(name)
}

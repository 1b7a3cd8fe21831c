import { fixedActivities } from '../../www/js/clientservices/activities/activityCatalogue.ts'
import { RELAX_EXERCISE_MAP } from '../../www/js/clientservices/relax/exerciseTitles.ts'

const known = new Map(Object.values(fixedActivities()).map((activity) => [activity.name, activity]))
for (const name of Object.keys(RELAX_EXERCISE_MAP)) known.set(name, { name, type: 'relax' })

/** What counts as an activity, by its name. The app and the server have the same list. */
export function activityNamed(name: string) {
  return known.get(name)
}

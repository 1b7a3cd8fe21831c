import type { SkillContext } from '../../www/js/clientservices/activities/skillContext.ts'
import { row, rows } from '../ground/database.ts'
import { activityNamed } from './catalogue.ts'

/** How many actions each level takes, from the first on. */
const NEEDED = [1, 3, 5, 10, 15, 20, 30]

/** Every level follows from what the member has ever done. */
export function skillsOf(memberId: number): SkillContext {
  const done = rows<{ name: string; count: number }>`
    SELECT name, count(*) AS count FROM activities WHERE memberId = ${memberId} GROUP BY name`
  const count = (type: string) =>
    done
      .filter(({ name }) => (name.endsWith('HOPE_FEED') ? 'hope' : activityNamed(name)?.type) === type)
      .reduce((sum, { count }) => sum + count, 0)
  const ratings = row<{ count: number }>`
    SELECT count(*) AS count FROM habitEntries WHERE memberId = ${memberId}`!.count
  return {
    ...level('goals', count('goals')),
    ...level('habits', ratings),
    ...level('relax', count('relax')),
    ...level('thoughts', count('thoughts')),
    ...level('hope', count('hope')),
  }
}

function level(area: string, actions: number) {
  let reached = 0
  while (reached < NEEDED.length && actions >= NEEDED[reached]!) actions -= NEEDED[reached++]!
  return { [`${area}Level`]: reached, [`${area}LevelActions`]: actions } as SkillContext
}

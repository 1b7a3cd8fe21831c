import { bedTimeOf } from '../../www/js/clientservices/sleepRoutine/bedTime.ts'
import type { SleepRoutine } from '../../www/js/clientservices/sleepRoutine/sleepRoutine.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { knownId, rows, run } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import { sectionsWith } from './steps.ts'

export const routineTables = `
  CREATE TABLE IF NOT EXISTS sleepRoutines (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    localId TEXT,
    title TEXT NOT NULL,
    remindEarly INTEGER NOT NULL,
    notificationTime TEXT NOT NULL,
    notificationId INTEGER,
    steps TEXT NOT NULL,
    UNIQUE (memberId, localId)
  );
`

/** As it is kept: the numbers of its steps are enough. */
export interface RoutineContent {
  title: string
  remindEarly: boolean
  notificationTime: string
  notificationId: number | null
  steps: number[]
}

interface RoutineRow extends Omit<RoutineContent, 'steps' | 'remindEarly'> {
  id: number
  localId?: string
  remindEarly: 0 | 1
  steps: string
}

export function routinesOf(memberId: number): SleepRoutine[] {
  const language = memberLanguage(memberId)
  return rows<RoutineRow>`SELECT id, localId, title, remindEarly, notificationTime, notificationId, steps
    FROM sleepRoutines WHERE memberId = ${memberId} ORDER BY id`.map(({ steps, ...row }) => {
    const routine = {
      ...row,
      remindEarly: Boolean(row.remindEarly),
      notificationId: row.notificationId ?? null,
    }
    const categories = sectionsWith(JSON.parse(steps) as number[], language)
    return { ...routine, bedTime: bedTimeOf(routine), categories }
  })
}

/** One that is known by its local id comes a second time: the newer content counts. */
export function keepRoutine(memberId: number, content: RoutineContent, localId?: string) {
  const known = knownId('sleepRoutines', { memberId }, localId)
  if (known) return changeRoutine(memberId, known, content)
  const { title, remindEarly, notificationTime, steps } = content
  const { id } =
    run`INSERT INTO sleepRoutines (memberId, localId, title, remindEarly, notificationTime, steps)
    VALUES (${memberId}, ${localId}, ${title}, ${Number(remindEarly)}, ${notificationTime}, ${JSON.stringify(steps)})`
  switchRoutine(memberId, id, content.notificationId)
  return routineOf(memberId, id)
}

export function changeRoutine(memberId: number, id: number, content: RoutineContent) {
  const { title, remindEarly, notificationTime, steps } = content
  run`UPDATE sleepRoutines SET title = ${title}, remindEarly = ${Number(remindEarly)},
      notificationTime = ${notificationTime}, steps = ${JSON.stringify(steps)}
    WHERE id = ${id} AND memberId = ${memberId}`
  switchRoutine(memberId, id, content.notificationId)
  return routineOf(memberId, id)
}

/**
 * Changes nothing else of it. Phones that know nothing of each other may give the same id to two routines: the
 * later one gets the next.
 */
export function switchRoutine(memberId: number, id: number, notificationId: number | null) {
  const others = rows<{ notificationId?: number }>`SELECT notificationId FROM sleepRoutines
    WHERE memberId = ${memberId} AND id != ${id}`.map((other) => other.notificationId)
  let own = notificationId
  while (own !== null && others.includes(own)) own++
  run`UPDATE sleepRoutines SET notificationId = ${own} WHERE id = ${id} AND memberId = ${memberId}`
}

export function removeRoutine(memberId: number, id: number) {
  const { changes } = run`DELETE FROM sleepRoutines WHERE id = ${id} AND memberId = ${memberId}`
  if (!changes) throw new Refusal(404)
}

function routineOf(memberId: number, id: number) {
  const routine = routinesOf(memberId).find((other) => other.id === id)
  if (!routine) throw new Refusal(404)
  return routine
}

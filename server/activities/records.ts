import type { ActivityRecord } from '../../www/js/clientservices/activities/activity.ts'
import { knownId, rows, run, together } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { Refusal } from '../ground/refusal.ts'
import { activityNamed } from './catalogue.ts'
import { finishHomeworkBy } from './homework.ts'

export interface Done {
  name: string
  /** By which the phone names it: one that comes twice is kept once. */
  localId?: string
  recordedAt?: number
  /** What was done in a collection, or which session was watched. */
  metadata?: Record<string, unknown>
}

export interface KeptActivity {
  id: number
  name: string
  recordedAt: number
  localId?: string
  metadata?: string
}

export const activityTables = `
  CREATE TABLE IF NOT EXISTS activities (
    id INTEGER PRIMARY KEY AUTOINCREMENT,
    memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
    name TEXT NOT NULL,
    recordedAt INTEGER NOT NULL,
    localId TEXT,
    metadata TEXT,
    UNIQUE (memberId, localId)
  );
  CREATE INDEX IF NOT EXISTS activitiesByTime ON activities (memberId, recordedAt);
`

/** Answers the id of the record. */
export function keepActivity(memberId: number, done: Done): number {
  const { name, localId, metadata, recordedAt = Date.now() } = done
  if (!activityNamed(name)) throw new Refusal(400)
  const known = knownId('activities', { memberId }, localId)
  if (known) return known
  return together(() => {
    finishHomeworkBy(memberId, name, recordedAt)
    return run`INSERT INTO activities (memberId, name, recordedAt, localId, metadata)
      VALUES (${memberId}, ${name}, ${recordedAt}, ${localId}, ${metadata && JSON.stringify(metadata)})`.id
  })
}

/** Newest first. */
export function activitiesBetween(memberId: number, start: number, end: number) {
  return rows<KeptActivity>`
    SELECT id, name, recordedAt, localId, metadata FROM activities
    WHERE memberId = ${memberId} AND recordedAt BETWEEN ${start} AND ${end} ORDER BY recordedAt DESC`
}

/** Of the last day, by name: the app knows which of them were done today where the member is. */
export function dailyActivities(memberId: number) {
  const daily: Record<string, ActivityRecord[]> = {}
  for (const { name, recordedAt, localId } of activitiesBetween(memberId, Date.now() - DAY, Infinity)) {
    const record = { recordedAt: new Date(recordedAt).toISOString(), activityId: activityNamed(name)?.id }
    ;(daily[name] ??= []).unshift({ ...record, localId })
  }
  return daily
}

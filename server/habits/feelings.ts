import type { FastifyInstance } from 'fastify'
import type { HabitSubValue } from '../../www/js/clientservices/habits/habit.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

const LONGEST = 100

/** The feelings that members have named, each in their own words. */
export const feelings: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS feelings (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      valueString TEXT NOT NULL,
      UNIQUE (memberId, valueString)
    );
  `,
  routes(app: FastifyInstance) {
    app.post('/habits/createSubValue', ({ member, body }) => keepFeeling(member.id, body))
    app.post('/habits/createSubValues', ({ member, body }) => {
      if (!Array.isArray(body)) throw new Refusal(400)
      return together(() => body.map((each) => keepFeeling(member.id, each)))
    })
    app.get('/habits/habitSubValues', ({ member, query }) => {
      const ids = [(query as { ids?: string | string[] }).ids ?? []].flat().map(Number)
      return feelingsOf(member.id).filter(({ id }) => ids.includes(id))
    })
  },
}

export function feelingsOf(memberId: number) {
  return rows<HabitSubValue>`
    SELECT id, valueString, valueString AS display FROM feelings WHERE memberId = ${memberId} ORDER BY id`
}

/** The ids, when all of them are the member's. */
export function ownFeelings(memberId: number, ids: number[]) {
  const own = feelingsOf(memberId).map(({ id }) => id)
  if (!ids.every((id) => own.includes(id))) throw new Refusal(400)
  return ids
}

/** One that is known already keeps its id. */
export function keepFeeling(memberId: number, body: unknown): HabitSubValue {
  const { valueString } = (body ?? {}) as { valueString?: unknown }
  if (typeof valueString !== 'string' || !valueString.trim() || valueString.length > LONGEST)
    throw new Refusal(400)
  run`INSERT OR IGNORE INTO feelings (memberId, valueString) VALUES (${memberId}, ${valueString})`
  return row<HabitSubValue>`
    SELECT id, valueString, valueString AS display FROM feelings
    WHERE memberId = ${memberId} AND valueString = ${valueString}`!
}

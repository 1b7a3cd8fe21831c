import type { FastifyInstance } from 'fastify'
import { rows, run, together } from '../ground/database.ts'
import { text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

interface Preference {
  preference: string
  value: string
}

export const preferences: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS preferences (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      preference TEXT NOT NULL,
      value TEXT NOT NULL,
      PRIMARY KEY (memberId, preference)
    );
  `,
  context: (member) => ({
    userPreferences: rows<Preference>`
      SELECT preference, value FROM preferences WHERE memberId = ${member.id}`,
  }),
  routes(app: FastifyInstance) {
    app.post('/account/preference', async ({ body, member }) => setPreferences(member.id, [body]))
    app.post('/account/preferences', async ({ body, member }) => {
      if (!Array.isArray(body)) throw new Refusal(400)
      setPreferences(member.id, body)
    })
    app.post('/account/clearPreference', async (request) => {
      run`DELETE FROM preferences
        WHERE memberId = ${request.member.id} AND preference = ${text(request, 'preference')}`
    })
  },
}

/** All of them, or none when one is not a preference. */
export function setPreferences(memberId: number, changes: unknown[]) {
  const checked = changes.map(checkedPreference)
  together(() => {
    for (const { preference, value } of checked) {
      run`INSERT INTO preferences (memberId, preference, value) VALUES (${memberId}, ${preference}, ${value})
        ON CONFLICT DO UPDATE SET value = excluded.value`
    }
  })
}

function checkedPreference(change: unknown): Preference {
  const { preference, value } = (change ?? {}) as Record<string, unknown>
  if (typeof preference !== 'string' || !/^\w{1,100}$/.test(preference)) throw new Refusal(400)
  if (!['string', 'number', 'boolean'].includes(typeof value)) throw new Refusal(400)
  return { preference, value: String(value) }
}

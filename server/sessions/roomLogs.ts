import type { FastifyInstance } from 'fastify'
import { run, together } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

/** What members' apps tell of their video sessions, as it comes. The same entry may come twice. */
export const roomLogs: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS roomLogs (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      event TEXT NOT NULL,
      PRIMARY KEY (memberId, event)
    );
  `,
  routes(app: FastifyInstance) {
    app.post('/video/room-logs', async ({ body, member }) => {
      if (!Array.isArray(body)) throw new Refusal(400)
      together(() => {
        for (const event of body)
          run`INSERT OR IGNORE INTO roomLogs (memberId, event) VALUES (${member.id}, ${JSON.stringify(event)})`
      })
    })
  },
}

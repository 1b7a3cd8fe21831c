/*
 * Deletes the account of the signed-in member and notes why, unless phi is set. Tables such as
 * consents and emailProofs declare ON DELETE CASCADE, which is why members is the one table named
 * in the delete; a new table of member data needs the same clause.
 */
import type { FastifyInstance } from 'fastify'
import { run, together } from '../ground/database.ts'
import { optionalText } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { endSessions } from './sessions.ts'

/** Everything of the member goes with the account; the reason stays, without a name. */
export const deletion: Subsystem = {
  tables: `CREATE TABLE IF NOT EXISTS deletions (reason TEXT, deletedAt INTEGER NOT NULL);`,
  routes(app: FastifyInstance) {
    app.post('/account/deleteUser', async (request) => {
      const { id, phi } = request.member
      if (phi) throw new Refusal(403, 'CANNOT_DELETE_PHI')
      const reason = optionalText(request, 'reason', 10_000)
      together(() => {
        endSessions(id)
        run`DELETE FROM members WHERE id = ${id}`
        run`INSERT INTO deletions (reason, deletedAt) VALUES (${reason}, ${Date.now()})`
      })
    })
  },
}

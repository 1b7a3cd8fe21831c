import type { FastifyInstance } from 'fastify'
import type { SmartGoal } from '../../www/js/clientservices/paths/path.ts'
import { row, run } from '../ground/database.ts'
import { text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

const LONGEST = 512

/** What members want to get back from worry. Each has one goal; the latest counts. */
export const smartGoal: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS smartGoals (
      memberId INTEGER PRIMARY KEY REFERENCES members ON DELETE CASCADE,
      text TEXT NOT NULL
    );
  `,
  firstData: ({ member }) => saveGoal(member, 'A walk by the river after dark, once a week until spring'),
  routes(app: FastifyInstance) {
    app.get('/journey/anxiety/smartGoal', ({ member }) => {
      const goal = row<SmartGoal>`SELECT text FROM smartGoals WHERE memberId = ${member.id}`
      if (!goal) throw new Refusal(404)
      return goal
    })
    app.post('/journey/anxiety/smartGoal', (request): SmartGoal => {
      const goal = text(request, 'text', LONGEST)
      saveGoal(request.member.id, goal)
      return { text: goal }
    })
  },
}

function saveGoal(memberId: number, text: string) {
  run`INSERT INTO smartGoals VALUES (${memberId}, ${text}) ON CONFLICT DO UPDATE SET text = excluded.text`
}

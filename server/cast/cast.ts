import type { FastifyInstance } from 'fastify'
import { memberByEmail } from '../account/members.ts'
import { setPreferences } from '../account/preferences.ts'
import { open } from '../account/sessions.ts'
import { addSettledMember } from '../account/settledMember.ts'
import { row, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { everyone, type Person } from './people.ts'
import { portrait } from './portrait.ts'

const HALF_A_YEAR = 184 * DAY
const KNOWN_TOOLS = [
  ...['breathe_intro', 'goals_intro', 'habits_intro', 'hope_intro', 'journey_intro_5', 'relax_intro'],
  ...[
    'rethink_intro',
    'rethink_intro_analyze',
    'rethink_intro_record',
    'rethink_intro_replay',
    'social_intro',
  ],
  ...['text_thoughts_intro_analyze', 'text_thoughts_intro_record', 'visualization_intro'],
]

/** Who of the little world has which account. Those who have left do not come back. */
export const cast: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS castMembers (
      firstName TEXT PRIMARY KEY,
      memberId INTEGER REFERENCES members ON DELETE SET NULL
    );
  `,
  // Robin has been here for a while: no tool greets a newcomer.
  firstData: ({ member }) =>
    setPreferences(
      member,
      KNOWN_TOOLS.map((tool) => ({ preference: `completed_${tool}`, value: 'true' })),
    ),
  routes(app: FastifyInstance) {
    app.get<{ Params: { name: string } }>('/pictures/people/:name', open, (request, reply) => {
      const person = everyone.find(({ firstName }) => firstName === request.params.name)
      if (!person?.work) throw new Refusal(404)
      const drawing = portrait(person.work.look)
      return reply.type('image/svg+xml').header('Cache-Control', 'max-age=86400').send(drawing)
    })
  },
}

/** The member's id, unless they have left. */
export function castId(firstName: string) {
  return row<{ memberId?: number }>`SELECT memberId FROM castMembers WHERE firstName = ${firstName}`?.memberId
}

/** All of them sign in with the same password. */
export function addCast(passwordHash: string) {
  for (const person of everyone) {
    const { firstName } = person
    if (row`SELECT 1 FROM castMembers WHERE firstName = ${firstName}`) continue
    const email = `${firstName.toLowerCase()}@example.com`
    // Three of them are older than this list.
    const id = memberByEmail(email)?.id ?? addPerson(person, email, passwordHash)
    run`INSERT INTO castMembers (firstName, memberId) VALUES (${firstName}, ${id})`
  }
}

function addPerson({ firstName, lastName, nickname, age, work }: Person, email: string, password: string) {
  const id = addSettledMember({ email, password, name: firstName })
  const birthDate = Date.UTC(new Date().getUTCFullYear() - age, (id * 5) % 12, (id * 7) % 28)
  run`UPDATE members SET createdAt = ${Date.now() - HALF_A_YEAR}, firstName = ${firstName}, lastName = ${lastName},
    publicName = ${nickname}, generatedName = 0, avatar = ${firstName[0]!.toLowerCase()}, birthDate = ${birthDate},
    roles = ${JSON.stringify(work ? [work.role] : [])} WHERE id = ${id}`
  if (work) {
    const { last } = row<{ last: number }>`SELECT coalesce(max(id), 500) AS last FROM practitioners`!
    run`INSERT INTO practitioners (id, memberId, title) VALUES (${last + 1}, ${id}, ${work.title})`
  }
  return id
}

import type { FastifyInstance } from 'fastify'
import { row, run, together } from '../ground/database.ts'
import { optionalText, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { subsystems } from '../subsystems.ts'
import { userContext } from '../userContext.ts'
import { askForProof, checkedAddress } from './email.ts'
import { addMember, memberByEmail, memberById, type Joining } from './members.ts'
import { checkedPassword, hashPassword, isPassword } from './passwords.ts'
import { setPreferences } from './preferences.ts'
import { open, startSession } from './sessions.ts'

export const signUp: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS signUps (
      signUpId TEXT PRIMARY KEY,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE
    );
  `,
  routes(app: FastifyInstance) {
    app.post('/account/createV2', open, async (request, reply) => {
      const email = checkedAddress(text(request, 'email', 254).trim())
      const name = text(request, 'name', 20)
      const password = checkedPassword(text(request, 'password'))
      const signUpId = optionalText(request, 'signUpId', 100)
      const id =
        (await signedUpBefore(signUpId, { email, name, password })) ??
        signUpNow({ email, name, password: await hashPassword(password) }, signUpId)
      const language = optionalText(request, 'lang', 10)
      // The first context already comes in it.
      if (language) setPreferences(id, [{ preference: 'preferred_locale', value: withRegion(language) }])
      startSession(reply, id)
      return userContext(memberById(id)!)
    })
  },
}

/** `pt_br` becomes `pt_BR`, as the member's preference names it. */
const withRegion = (locale: string) => locale.replace(/_.*/, (region) => region.toUpperCase())

/** The phone sends a sign-up again when the reply to the first got lost. */
async function signedUpBefore(signUpId: string | null, typed: Record<'email' | 'name' | 'password', string>) {
  const { email, name, password } = typed
  const member = memberByEmail(email)
  const known = row`SELECT 1 FROM signUps WHERE signUpId = ${signUpId} AND memberId = ${member?.id}`
  if (!member || !known || !(await isPassword(password, member.password))) return undefined
  run`UPDATE members SET name = ${name} WHERE id = ${member.id}`
  return member.id
}

function signUpNow(joining: Joining, signUpId: string | null) {
  const id = join(joining)
  if (signUpId) run`INSERT OR REPLACE INTO signUps (signUpId, memberId) VALUES (${signUpId}, ${id})`
  askForProof(id)
  return id
}

/** A new member, with all that an account starts with. */
export function join(joining: Joining): number {
  if (memberByEmail(joining.email)) throw new Refusal(409)
  return together(() => {
    const id = addMember(joining)
    subsystems().forEach((subsystem) => subsystem.welcome?.(id))
    return id
  })
}

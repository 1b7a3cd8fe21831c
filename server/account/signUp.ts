import type { FastifyInstance } from 'fastify'
import { together } from '../ground/database.ts'
import { text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { subsystems } from '../subsystems.ts'
import { userContext } from '../userContext.ts'
import { askForProof, checkedAddress } from './email.ts'
import { addMember, memberByEmail, memberById, type Joining } from './members.ts'
import { checkedPassword, hashPassword } from './passwords.ts'
import { open, startSession } from './sessions.ts'

export const signUp: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/account/createV2', open, async (request, reply) => {
      const email = checkedAddress(text(request, 'email', 254).trim())
      const name = text(request, 'name', 20)
      const password = await hashPassword(checkedPassword(text(request, 'password')))
      const id = join({ email, name, password })
      askForProof(id)
      startSession(reply, id)
      return userContext(memberById(id)!)
    })
  },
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

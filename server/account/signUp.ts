import type { FastifyInstance } from 'fastify'
import { together } from '../ground/database.ts'
import { text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { subsystems } from '../subsystems.ts'
import { userContext } from '../userContext.ts'
import { addMember, memberByEmail, memberById, type Joining } from './members.ts'
import { hashPassword } from './passwords.ts'
import { startSession } from './sessions.ts'

export const signUp: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/account/createV2', { config: { open: true } }, async (request, reply) => {
      const email = text(request, 'email', 254).trim()
      if (!/^\S+@\S+\.\S+$/.test(email)) throw new Refusal(400, 'LOGIN_ERROR_INVALID_EMAIL')
      const name = text(request, 'name', 20)
      const password = await hashPassword(text(request, 'password', 50))
      const id = join({ email, name, password })
      startSession(reply, id)
      return userContext(memberById(id)!)
    })
  },
}

/** A new member, with all that an account starts with. */
export function join(joining: Joining): number {
  if (memberByEmail(joining.email)) throw new Refusal(409, 'LOGIN_ERROR_EMAIL_IN_USE')
  return together(() => {
    const id = addMember(joining)
    subsystems().forEach((subsystem) => subsystem.welcome?.(id))
    return id
  })
}

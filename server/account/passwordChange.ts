import { randomInt } from 'node:crypto'
import type { FastifyInstance } from 'fastify'
import { row, run } from '../ground/database.ts'
import { bareText, text } from '../ground/input.ts'
import { limit } from '../ground/limit.ts'
import { deliver } from '../ground/outbox.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { memberByEmail, type Member } from './members.ts'
import { checkedPassword, hashPassword, isPassword } from './passwords.ts'
import { endSessions, open } from './sessions.ts'

const HOUR = 60 * 60_000
const resets = limit(5, 60)
const wrongPasswords = limit(10, 15)

/** A forgotten password is replaced by one out of an e-mail, good for one sign-in that then asks for a new one. */
export const passwordChange: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS passwordResets (
      memberId INTEGER PRIMARY KEY REFERENCES members ON DELETE CASCADE,
      password TEXT NOT NULL,
      expiresAt INTEGER NOT NULL
    );
  `,
  routes(app: FastifyInstance) {
    app.post('/account/changePassword', async (request) => {
      const { member, signIn } = request
      const key = String(member.id)
      if (wrongPasswords.isReached(key)) throw new Refusal(400, 'ERROR_TOO_MANY_TRIES', 400)
      if (!(await isPassword(text(request, 'currentPassword'), member.password))) {
        wrongPasswords.count(key)
        throw new Refusal(400, 'ERROR_CURRENT_PASSWORD_WRONG', 400)
      }
      const password = await hashPassword(checkedPassword(text(request, 'newPassword')))
      run`UPDATE members SET password = ${password}, passwordChangeRequired = 0 WHERE id = ${member.id}`
      endSessions(member.id, signIn)
    })
    // Answers the same whether the address has an account or not.
    app.post('/account/requestPasswordReset', open, async (request) => {
      const member = memberByEmail(bareText(request, 254))
      if (!member || resets.isReached(member.email)) return
      resets.count(member.email)
      const password = oncePassword()
      run`REPLACE INTO passwordResets (memberId, password, expiresAt)
        VALUES (${member.id}, ${await hashPassword(password)}, ${Date.now() + HOUR})`
      deliver(member.email, `Sign in with this password, then choose a new one: ${password}`, password)
    })
  },
}

/** Makes the password out of the e-mail the account's own. */
export async function takesResetPassword(member: Member, typed: string) {
  const reset = row<{ password: string }>`SELECT password FROM passwordResets
    WHERE memberId = ${member.id} AND expiresAt > ${Date.now()}`
  if (!reset || !(await isPassword(typed, reset.password))) return false
  run`UPDATE members SET password = ${reset.password}, passwordChangeRequired = 1 WHERE id = ${member.id}`
  run`DELETE FROM passwordResets WHERE memberId = ${member.id}`
  endSessions(member.id)
  return true
}

/** Twelve characters that nobody confuses when typing them off another screen. */
function oncePassword() {
  const letters = 'abcdefghjkmnpqrstuvwxyz23456789'
  const part = () => Array.from({ length: 4 }, () => letters[randomInt(letters.length)]).join('')
  return `${part()}-${part()}-${part()}`
}

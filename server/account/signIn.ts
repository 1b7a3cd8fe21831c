import type { FastifyInstance, FastifyReply, FastifyRequest } from 'fastify'
import { field, text } from '../ground/input.ts'
import { limit } from '../ground/limit.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { userContext } from '../userContext.ts'
import { awaitsCode, sendCode, useCode } from './codes.ts'
import { memberByEmail, type Member } from './members.ts'
import { takesResetPassword } from './passwordChange.ts'
import { isPassword } from './passwords.ts'
import { endSession, open, startSession } from './sessions.ts'

const wrongPasswords = limit(10, 15)

/** In two steps: the password, then the code that was sent for it. */
export const signIn: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/account/login', open, async (request, reply) =>
      field(request, 'password') === null ? finishWithCode(request, reply) : begin(request, reply),
    )
    app.post('/account/resendVerificationCode', open, async (request) => {
      const member = memberByEmail(text(request, 'email'))
      // Only the right password opens a code, so this tells nobody which addresses have an account.
      if (!member || !awaitsCode(member.id, 'signIn')) throw new Refusal(400, 'ERROR_SIGN_IN_EXPIRED')
      sendSignInCode(member)
    })
    app.post('/account/logout', open, async ({ signIn }) => endSession(signIn))
    app.post('/account/context', async ({ member }) => userContext(member))
  },
}

async function begin(request: FastifyRequest, reply: FastifyReply) {
  const email = text(request, 'email').trim().toLowerCase()
  if (wrongPasswords.isReached(email)) throw new Refusal(403)
  const member = memberByEmail(email)
  const password = text(request, 'password')
  const isRight = await isPassword(password, member?.password)
  if (!member || !(isRight || (await takesResetPassword(member, password)))) {
    wrongPasswords.count(email)
    throw new Refusal(401)
  }
  wrongPasswords.forget(email)
  if (member.twoFactor !== 'off' && member.codeAtSignIn) {
    sendSignInCode(member)
    return { twoFactor: member.twoFactor, phone: member.phone?.slice(-4) }
  }
  startSession(reply, member.id)
  return { twoFactor: 'off' }
}

function finishWithCode(request: FastifyRequest, reply: FastifyReply) {
  const member = memberByEmail(text(request, 'email'))
  if (!member || !useCode(member.id, 'signIn', field(request, 'verificationCode'))) {
    throw new Refusal(401, 'ERROR_CODE_WRONG')
  }
  startSession(reply, member.id)
  return { twoFactor: 'off' }
}

function sendSignInCode(member: Member) {
  sendCode(member.id, 'signIn', member.twoFactor === 'sms' ? member.phone! : member.email)
}

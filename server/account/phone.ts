/*
 * Takes a phone number through its stages: stored unconfirmed with a code sent to it, then
 * confirmed by that code, which also switches twoFactor to 'sms'. The codes themselves, their
 * expiry and their limits are handled in codes.ts.
 */
import type { FastifyInstance } from 'fastify'
import { isValidPhoneNumber } from 'libphonenumber-js'
import { run } from '../ground/database.ts'
import { field, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { sendCode, useCode } from './codes.ts'
import { memberByEmail } from './members.ts'
import { open } from './sessions.ts'

/** The phone number, and the codes by text message that a confirmed one allows. */
export const phone: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/account/phone', async (request) => {
      const number = text(request, 'phone', 50)
      if (!isValidPhoneNumber(number)) throw new Refusal(400, 'INVALID_PHONE')
      const { id } = request.member
      // Comes before the update because sendCode throws when too many codes were sent; the old
      // number then stays as it was.
      sendCode(id, 'phone', number)
      // A new number is unconfirmed, so 'sms' falls back to 'email', while 'off' stays 'off'.
      run`UPDATE members SET phone = ${number}, phoneVerifiedAt = NULL,
        twoFactor = iif(twoFactor = 'sms', 'email', twoFactor) WHERE id = ${id}`
    })
    app.post('/account/validatePhone', async (request) => {
      const { id, twoFactor, phoneVerifiedAt } = request.member
      // The reply to the right code got lost.
      if (twoFactor === 'sms' && phoneVerifiedAt) return
      // False means a wrong or expired code; after too many mistakes useCode throws its own
      // refusal instead.
      if (!useCode(id, 'phone', field(request, 'phoneVerificationCode'))) {
        throw new Refusal(400, 'ERROR_CODE_WRONG')
      }
      run`UPDATE members SET phoneVerifiedAt = ${Date.now()}, twoFactor = 'sms' WHERE id = ${id}`
    })
    app.post('/account/validatePhone/resendVerificationCode', open, async (request) => {
      const member = memberByEmail(text(request, 'email'))
      // Resending makes sense just while a number waits for confirmation.
      if (!member?.phone || member.phoneVerifiedAt) throw new Refusal(400)
      sendCode(member.id, 'phone', member.phone)
    })
    app.post('/account/set2fa', async (request) => {
      const mode = field(request, 'twoFactor')
      // 'sms' is refused here, since it takes a confirmed number and is set by validatePhone.
      if (mode !== 'email' && mode !== 'off') throw new Refusal(400)
      run`UPDATE members SET twoFactor = ${mode} WHERE id = ${request.member.id}`
    })
  },
}

/*
 * Sends a short letter about the app to an address that a member gives. The request is read first,
 * then the member's count is checked and raised, and only then does the letter go out. The counter
 * lives in this module and is kept by member id.
 */
import type { FastifyInstance } from 'fastify'
import { checkedAddress } from '../account/email.ts'
import { optionalText, text } from '../ground/input.ts'
import { limit } from '../ground/limit.ts'
import { deliver } from '../ground/outbox.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

const letters = limit(10, 60)

/** Members tell practitioners of their own about the app. */
export const sharedApp: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/account/shareTarnwickWithPractitioner', async (request) => {
      const address = checkedAddress(text(request, 'practitionerEmail', 254))
      // Without either name the letter begins "Hello, somebody you know would like to tell you".
      const name = optionalText(request, 'practitionerName', 200) ?? 'Hello'
      const sender = optionalText(request, 'userName', 200) ?? 'somebody you know'
      text(request, 'practitionerType', 100)
      const key = String(request.member.id)
      if (letters.isReached(key)) throw new Refusal(403, 'ERROR_TOO_MANY_TRIES')
      // Counted after the check, so a refused try adds nothing.
      letters.count(key)
      deliver(address, `${name}, ${sender} would like to tell you about the app that they use.`)
    })
  },
}

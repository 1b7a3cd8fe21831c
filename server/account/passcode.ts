/*
 * Sets or clears the member's passcode column, which accountUser passes on to the app.
 */
import type { FastifyInstance } from 'fastify'
import { run } from '../ground/database.ts'
import { text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

/** Four digits that lock the app on the member's phones. */
export const passcode: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/account/setPasscode', async (request) => {
      const digits = text(request, 'passcode')
      // Checked and stored as text, so 0042 keeps its zeros, while 42 and 12345 are refused.
      if (!/^\d{4}$/.test(digits)) throw new Refusal(400)
      run`UPDATE members SET passcode = ${digits} WHERE id = ${request.member.id}`
    })
    app.post('/account/clearPasscode', async ({ member }) => {
      run`UPDATE members SET passcode = NULL WHERE id = ${member.id}`
    })
  },
}

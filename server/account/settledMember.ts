import { randomInt } from 'node:crypto'
import { run, together } from '../ground/database.ts'
import type { Joining } from './members.ts'
import { setPreferences } from './preferences.ts'
import { join } from './signUp.ts'

/** A member past onboarding, e-mail and phone confirmed, who signs in without a code. */
export function addSettledMember(joining: Joining): number {
  return together(() => {
    const id = join(joining)
    const phone = `+1202${randomInt(2_000_000, 10_000_000)}`
    run`UPDATE members SET emailVerifiedAt = createdAt, phone = ${phone}, phoneVerifiedAt = createdAt,
      twoFactor = 'sms', codeAtSignIn = 0 WHERE id = ${id}`
    setPreferences(id, [{ preference: 'last_nux_state', value: 'completed' }])
    return id
  })
}

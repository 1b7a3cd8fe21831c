import { addSettledMember } from './account/settledMember.ts'
import { hashPassword } from './account/passwords.ts'
import { row, run, together } from './ground/database.ts'
import { subsystems } from './subsystems.ts'

/** The people of a new database, all with this password. Each subsystem adds its own records to them. */
export async function fillNewDatabase() {
  if (row`SELECT 1 FROM members`) return
  const password = await hashPassword('Quiet-River-7')
  const add = (email: string, firstName: string, lastName: string, roles: string[] = []) => {
    const id = addSettledMember({ email, password, name: firstName })
    const joinedAt = Date.now() - 21 * 24 * 60 * 60 * 1000
    run`UPDATE members SET createdAt = ${joinedAt}, firstName = ${firstName}, lastName = ${lastName}, roles = ${JSON.stringify(roles)}
      WHERE id = ${id}`
    return id
  }
  together(() => {
    const people = {
      member: add('robin@example.com', 'Robin', 'Meadows'),
      coach: add('noa@example.com', 'Noa', 'Lindgren', ['COACH']),
      therapist: add('ines@example.com', 'Ines', 'Duarte', ['PRACTITIONER']),
    }
    subsystems().forEach((subsystem) => subsystem.firstData?.(people))
  })
}

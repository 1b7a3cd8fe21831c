import { memberByEmail } from './account/members.ts'
import { hashPassword } from './account/passwords.ts'
import { addSettledMember } from './account/settledMember.ts'
import { createTables, row, rows, run, together } from './ground/database.ts'
import { DAY } from './ground/days.ts'
import type { FirstPeople } from './subsystem.ts'
import { subsystems } from './subsystems.ts'

interface FirstPerson {
  email: string
  firstName: string
  lastName: string
  roles: string[]
}

/** The people of a new database, all with this password. Each subsystem adds its own records to them. */
const password = 'Quiet-River-7'
const firstPeople: Record<keyof FirstPeople, FirstPerson> = {
  member: { email: 'robin@example.com', firstName: 'Robin', lastName: 'Meadows', roles: [] },
  coach: { email: 'noa@example.com', firstName: 'Noa', lastName: 'Lindgren', roles: ['COACH'] },
  therapist: { email: 'ines@example.com', firstName: 'Ines', lastName: 'Duarte', roles: ['PRACTITIONER'] },
}

/** Makes the tables that are missing, and fills them: also in a database that is older than they are. */
export async function prepareDatabase() {
  const added = subsystems().filter(({ tables }) => tables && createTables(tables))
  const hash = await hashPassword(password)
  together(() => {
    const isNew = !row`SELECT 1 FROM members`
    if (isNew) Object.values(firstPeople).forEach((person) => addPerson(person, hash))
    else
      rows<{ id: number }>`SELECT id FROM members`.forEach(({ id }) =>
        added.forEach((each) => each.welcome?.(id)),
      )

    const [member, coach, therapist] = Object.values(firstPeople).map(({ email }) => memberByEmail(email)?.id)
    // In an older database they may have left or moved.
    if (!member || !coach || !therapist) return
    const toFill = isNew ? subsystems() : added
    toFill.forEach((subsystem) => subsystem.firstData?.({ member, coach, therapist }))
  })
}

function addPerson({ email, firstName, lastName, roles }: FirstPerson, hash: string) {
  const id = addSettledMember({ email, password: hash, name: firstName })
  const joinedAt = Date.now() - 184 * DAY
  run`UPDATE members SET createdAt = ${joinedAt}, firstName = ${firstName}, lastName = ${lastName}, roles = ${JSON.stringify(roles)}
    WHERE id = ${id}`
}

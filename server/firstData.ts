import { hashPassword } from './account/passwords.ts'
import { addCast, castId } from './cast/cast.ts'
import { createTables, row, rows, together } from './ground/database.ts'
import { subsystems } from './subsystems.ts'

/** That of everybody in a new database. */
const password = 'Quiet-River-7'

/**
 * Makes the tables that are missing, and fills those topics that had none: also in an older database. What is
 * there already stays as it is.
 */
export async function prepareDatabase() {
  const added = subsystems().filter(({ tables }) => tables && createTables(tables))
  const hash = await hashPassword(password)
  together(() => {
    const isNew = !row`SELECT 1 FROM members`
    rows<{ id: number }>`SELECT id FROM members`.forEach(({ id }) =>
      added.forEach((each) => each.welcome?.(id)),
    )
    addCast(hash)

    const [member, coach, therapist] = ['Robin', 'Noa', 'Ines'].map(castId)
    if (!member || !coach || !therapist) return
    const toFill = isNew ? subsystems() : added
    toFill.forEach((subsystem) => subsystem.firstData?.({ member, coach, therapist }))
  })
}

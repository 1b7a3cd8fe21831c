import { portraitOf } from '../cast/portraits.ts'
import { row } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'
import type { Member } from './members.ts'

interface Practitioner {
  id: number
  title: string
  photoUrl?: string
}

/** The professional side of a coach or therapist, who signs in like every member. */
export const practitioners: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS practitioners (
      id INTEGER PRIMARY KEY,
      memberId INTEGER NOT NULL UNIQUE REFERENCES members ON DELETE CASCADE,
      title TEXT NOT NULL,
      photoUrl TEXT
    );
  `,
}

export function practitionerOf({ id: memberId, firstName, lastName }: Member) {
  const found = row<Practitioner>`SELECT id, title, photoUrl FROM practitioners WHERE memberId = ${memberId}`
  if (!found) return undefined
  const photoUrl = found.photoUrl ?? portraitOf(memberId)
  return { ...found, photoUrl, firstName: firstName ?? '', lastName: lastName ?? '' }
}

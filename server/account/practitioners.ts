import { row, run } from '../ground/database.ts'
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
  firstData({ coach, therapist }) {
    run`INSERT INTO practitioners (id, memberId, title) VALUES (501, ${coach}, 'Health coach')`
    run`INSERT INTO practitioners (id, memberId, title) VALUES (502, ${therapist}, 'Clinical psychologist')`
  },
}

export function practitionerOf({ id: memberId, firstName, lastName }: Member) {
  const found = row<Practitioner>`SELECT id, title, photoUrl FROM practitioners WHERE memberId = ${memberId}`
  return found && { ...found, firstName: firstName ?? '', lastName: lastName ?? '' }
}

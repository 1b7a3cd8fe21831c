import { harbourBooks } from '../careTeam/organizations.ts'
import { row, run } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'

interface Sponsor {
  sponsorOrganizationId: number
  sponsorName: string
}

/** The organisation that pays for a member's account, such as an employer. */
export const sponsor: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS sponsors (
      memberId INTEGER PRIMARY KEY REFERENCES members ON DELETE CASCADE,
      sponsorOrganizationId INTEGER NOT NULL,
      sponsorName TEXT NOT NULL
    );
  `,
  firstData({ member }) {
    run`INSERT INTO sponsors (memberId, sponsorOrganizationId, sponsorName)
      VALUES (${member}, ${harbourBooks.id}, ${harbourBooks.organizationName})`
  },
}

export function sponsorOf(memberId: number) {
  return row<Sponsor>`SELECT sponsorOrganizationId, sponsorName FROM sponsors WHERE memberId = ${memberId}`
}

import { row } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'

/** Which plan pays for a member. */
export const insurance: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS memberInsurances (
      memberId INTEGER PRIMARY KEY REFERENCES members ON DELETE CASCADE,
      carrierId INTEGER NOT NULL
    );
  `,
}

/** 0 when the member has named none. */
export const carrierOf = (memberId: number) =>
  row<{ carrierId: number }>`SELECT carrierId FROM memberInsurances WHERE memberId = ${memberId}`
    ?.carrierId ?? 0

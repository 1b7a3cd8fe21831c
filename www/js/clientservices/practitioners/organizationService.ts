import { Service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'

export const ORGANIZATION_TYPES = {
  prov: 'ORGANIZATION_TYPE_PROV',
  dept: 'ORGANIZATION_TYPE_DEPT',
  team: 'ORGANIZATION_TYPE_TEAM',
  govt: 'ORGANIZATION_TYPE_GOVT',
  ins: 'ORGANIZATION_TYPE_INS',
  edu: 'ORGANIZATION_TYPE_EDU',
  reli: 'ORGANIZATION_TYPE_RELI',
  crs: 'ORGANIZATION_TYPE_CRS',
  cg: 'ORGANIZATION_TYPE_CG',
  bus: 'ORGANIZATION_TYPE_BUS',
  other: 'ORGANIZATION_TYPE_OTHER',
} as const

export class OrganizationService extends Service {
  /** In the member's language; nothing for an unknown kind. */
  orgTypeAbbreviationToName(abbreviation: string) {
    const key = new Map<string, (typeof ORGANIZATION_TYPES)[keyof typeof ORGANIZATION_TYPES]>(
      Object.entries(ORGANIZATION_TYPES),
    ).get(abbreviation)
    return key && t(key)
  }
}

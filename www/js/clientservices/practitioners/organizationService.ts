import { service, Service } from '../../foundation/reactive.ts'
import { t } from '../../texts.ts'
import type { Agreement } from '../careTeam/agreement.ts'
import { AuthHttp } from '../core/authHttp.ts'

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

/** What an organisation is, and what it asks its clients to sign. */
export class OrganizationService extends Service {
  private readonly authHttp = service(AuthHttp)

  getAgreements() {
    return this.authHttp.get<Agreement[]>('/organizations/agreements')
  }

  createAgreement(agreement: Omit<Agreement, 'id'>) {
    return this.authHttp.post('/organizations/agreements', agreement)
  }

  /** With a new version, clients who have signed the old one are asked again. */
  updateAgreement(agreement: Agreement & { newVersion: boolean }) {
    const params = { newVersion: agreement.newVersion }
    return this.authHttp.put('/organizations/agreements', agreement, { params })
  }

  deleteAgreement({ id }: Pick<Agreement, 'id'>) {
    return this.authHttp.delete(`/organizations/agreements/${id}`)
  }

  /** In the member's language; nothing for an unknown kind. */
  orgTypeAbbreviationToName(abbreviation: string) {
    const key = new Map<string, (typeof ORGANIZATION_TYPES)[keyof typeof ORGANIZATION_TYPES]>(
      Object.entries(ORGANIZATION_TYPES),
    ).get(abbreviation)
    return key && t(key)
  }
}

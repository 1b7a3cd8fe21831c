import type { Practitioner } from '../../www/js/clientservices/careTeam/careTeam.ts'
import { memberById, type Member } from '../account/members.ts'
import { memberLanguage } from '../account/memberTexts.ts'
import { practitionerOf } from '../account/practitioners.ts'
import { everyone } from '../cast/people.ts'
import { addGroup, joinGroup } from '../community/groups.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { harbourBooks, stillwaterCare } from './organizations.ts'
import { openingsOf } from '../therapy/openings.ts'
import { translated } from '../translations/translate.ts'
import { profiles } from './profiles.ts'

/** Which coaches and therapists look after a member. */
export const connections: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS careConnections (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      practitionerMemberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      PRIMARY KEY (memberId, practitionerMemberId)
    );
  `,
  context: ({ id }) => ({ connectionContext: { practitioners: careTeamOf(id) } }),
}

/** Both can write to each other from now on. Answers the id of their chat. */
export function connect(memberId: number, practitionerMemberId: number) {
  run`INSERT INTO careConnections VALUES (${memberId}, ${practitionerMemberId})`
  const practitioner = memberById(practitionerMemberId)!
  const name = `${practitioner.firstName} ${practitioner.lastName}`
  const groupType = isCoach(practitioner) ? 'COACH' : 'CLIENT'
  const chat = addGroup({ groupType, name, creatorId: practitionerMemberId, nickname: name })
  joinGroup(chat, memberId, memberById(memberId)!.name)
  return chat
}

/** The practitioner keeps their chat, the member does not. */
export function disconnect(memberId: number, practitionerMemberId: number) {
  together(() => {
    const { changes } = run`DELETE FROM careConnections
      WHERE memberId = ${memberId} AND practitionerMemberId = ${practitionerMemberId}`
    if (!changes) throw new Refusal(404)
    run`DELETE FROM groupMembers WHERE memberId = ${memberId} AND groupId IN (
      SELECT id FROM groups WHERE groupType IN ('COACH', 'CLIENT') AND creatorId = ${practitionerMemberId})`
  })
}

export function isConnected(memberId: number, practitionerMemberId: number) {
  return !!row`SELECT 1 FROM careConnections
    WHERE memberId = ${memberId} AND practitionerMemberId = ${practitionerMemberId}`
}

/** Here, all of them work for an organisation. */
type Employee = Practitioner & Required<Pick<Practitioner, 'organizationId' | 'organization'>>

/** Who looks after a member. */
export function careTeamOf(memberId: number): Employee[] {
  const connected = rows<{ id: number }>`
    SELECT practitionerMemberId AS id FROM careConnections WHERE memberId = ${memberId} ORDER BY rowid`
  return connected.map(({ id }) => practitionerFor(memberId, id))
}

/** A coach or therapist in the member’s language. */
export const practitionerFor = (memberId: number, userId: number) =>
  translated(practitionerRecord(userId), memberLanguage(memberId))

/** A coach or therapist as members see them. */
export function practitionerRecord(userId: number): Employee {
  const member = memberById(userId)!
  const [city, state] =
    everyone.find(({ firstName }) => firstName === member.firstName)?.city.split(', ') ?? []
  const organization = isCoach(member) ? harbourBooks : stillwaterCare
  return {
    ...practitionerOf(member)!,
    ...profiles[member.firstName!],
    userId,
    displayFullName: true,
    fullName: `${member.firstName} ${member.lastName}`,
    coach: isCoach(member),
    roles: JSON.parse(member.roles) as Practitioner['roles'],
    organizationId: organization.id,
    organization,
    nextAvailableAppointmentDate: openingsOf(userId)[0],
    location: { city, state },
  }
}

/** From the id of a practitioner to that with which they sign in. */
export function memberOfPractitioner(practitionerId?: number | null) {
  const found = row<{ memberId: number }>`SELECT memberId FROM practitioners WHERE id = ${practitionerId}`
  if (!found) throw new Refusal(404)
  return found.memberId
}

const isCoach = ({ roles }: Member) => roles.includes('COACH')

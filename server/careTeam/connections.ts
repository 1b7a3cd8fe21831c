import type { Practitioner } from '../../www/js/clientservices/careTeam/careTeam.ts'
import { memberById } from '../account/members.ts'
import { practitionerOf } from '../account/practitioners.ts'
import { addGroup, joinGroup } from '../community/groups.ts'
import { rows, run } from '../ground/database.ts'
import type { Subsystem } from '../subsystem.ts'

const organization = { id: 702, organizationName: 'Stillwater Care' }

/** Which coaches and therapists look after a member. */
export const connections: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS careConnections (
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      practitionerMemberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      PRIMARY KEY (memberId, practitionerMemberId)
    );
  `,
}

/** Both can write to each other from now on. Answers the id of their chat. */
export function connect(memberId: number, practitionerMemberId: number) {
  run`INSERT INTO careConnections VALUES (${memberId}, ${practitionerMemberId})`
  const practitioner = memberById(practitionerMemberId)!
  const name = `${practitioner.firstName} ${practitioner.lastName}`
  const groupType = practitioner.roles.includes('COACH') ? 'COACH' : 'CLIENT'
  const chat = addGroup({ groupType, name, creatorId: practitionerMemberId, nickname: name })
  joinGroup(chat, memberId, memberById(memberId)!.name)
  return chat
}

/** Who looks after a member. */
export function careTeamOf(memberId: number): Practitioner[] {
  const connected = rows<{ id: number }>`
    SELECT practitionerMemberId AS id FROM careConnections WHERE memberId = ${memberId}`
  return connected.map(({ id }) => practitionerRecord(id))
}

/** A coach or therapist as members see them. */
export function practitionerRecord(userId: number): Practitioner {
  const member = memberById(userId)!
  return {
    ...practitionerOf(member)!,
    userId,
    displayFullName: true,
    coach: member.roles.includes('COACH'),
    organizationId: organization.id,
    organization,
  }
}

import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { GroupUsers } from '../../www/js/clientservices/community/groupsService.ts'
import { checkNickname } from '../account/nicknames.ts'
import { castId } from '../cast/cast.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { number, optionalText } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { closeRoomTo, membersIn } from '../rooms.ts'
import type { FirstPeople, Subsystem } from '../subsystem.ts'
import { joinGroup, openGroup } from './groups.ts'
import { roomOf } from './typing.ts'

/** Who belongs to a chat group, and who has been asked to join it. */
export const groupMembers: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS groupInvites (
      groupId INTEGER NOT NULL REFERENCES groups ON DELETE CASCADE,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      userKnowsEmail INTEGER NOT NULL,
      PRIMARY KEY (groupId, memberId)
    );
  `,
  firstData({ member }: FirstPeople) {
    const own = row<{ id: number }>`SELECT id FROM groups WHERE groupType = 'GROUP' AND creatorId = ${member}`
    if (!own) return
    invite(own.id, castId('Elena')!, true)
    invite(own.id, castId('Jonah')!, false)
  },
  routes(app: FastifyInstance) {
    app.get<{ Querystring: { groupId?: string } }>('/groups/users', ({ member, query }): GroupUsers => {
      const { id, creatorId } = openGroup(member, Number(query.groupId))
      const groupUsers = rows<GroupUsers['groupUsers'][number]>`
        SELECT memberId AS userId, coalesce(nickname, publicName) AS nickname, avatar FROM groupMembers
        JOIN members ON members.id = memberId WHERE groupId = ${id} ORDER BY groupMembers.rowid`
      return { groupUsers, pendingInvites: creatorId === member.id ? invitesTo(id) : [] }
    })
    app.post('/groups/leave', async (request) => {
      const { id, creatorId } = openGroup(request.member, number(request, 'groupId'))
      // A group does not lose its owner: they can only delete it.
      if (creatorId === request.member.id) throw new Refusal(403)
      remove(id, request.member.id)
    })
    app.post('/groups/archive', async (request) => {
      const { id } = ownGroup(request)
      const { changes } = run`DELETE FROM groups WHERE id = ${id} AND curatedCategories IS NULL`
      if (!changes) throw new Refusal(403)
      for (const memberId of membersIn(roomOf(id))) closeRoomTo(memberId, roomOf(id))
    })
    app.post('/groups/removeUser', async (request) => {
      const { id, creatorId } = ownGroup(request)
      const userId = number(request, 'userId')
      if (userId === creatorId) throw new Refusal(403)
      remove(id, userId)
    })
    app.post('/groups/acceptInvite', async (request) => {
      const { id, publicName } = request.member
      const groupId = number(request, 'groupId')
      if (!isInvited(id, groupId)) throw new Refusal(404)
      const nickname = optionalText(request, 'nickname', 20)
      if (nickname) checkNickname(request.member, nickname)
      together(() => {
        run`DELETE FROM groupInvites WHERE groupId = ${groupId} AND memberId = ${id}`
        joinGroup(groupId, id, nickname ?? publicName)
      })
    })
    // The owner withdraws it by the address, whoever was invited declines it without one.
    app.post('/groups/deleteInvite', async (request) => {
      const email = optionalText(request, 'email', 320)
      const groupId = email ? ownGroup(request).id : number(request, 'groupId')
      const { changes } = run`DELETE FROM groupInvites WHERE groupId = ${groupId}
        AND memberId = (SELECT id FROM members WHERE email = ${email ?? request.member.email})`
      if (!changes) throw new Refusal(404)
    })
  },
}

/** Everybody is, to the groups on offer that have no code. Whoever has accepted before gets the same answer. */
function isInvited(memberId: number, groupId: number) {
  return !!row`
    SELECT 1 FROM groupInvites WHERE groupId = ${groupId} AND memberId = ${memberId}
    UNION ALL SELECT 1 FROM groupMembers WHERE groupId = ${groupId} AND memberId = ${memberId}
    UNION ALL SELECT 1 FROM groups WHERE id = ${groupId} AND code IS NULL AND curatedCategories IS NOT NULL`
}

export function invite(groupId: number, memberId: number, userKnowsEmail: boolean) {
  run`INSERT INTO groupInvites VALUES (${groupId}, ${memberId}, ${userKnowsEmail}) ON CONFLICT DO NOTHING`
}

function invitesTo(groupId: number) {
  const invites = rows<{ email: string; userKnowsEmail: number; publicNickname?: string }>`
    SELECT email, userKnowsEmail, publicName AS publicNickname FROM groupInvites
    JOIN members ON members.id = memberId WHERE groupId = ${groupId}`
  return invites.map((entry) => ({ ...entry, userKnowsEmail: Boolean(entry.userKnowsEmail) }))
}

function ownGroup(request: FastifyRequest) {
  const group = openGroup(request.member, number(request, 'groupId'))
  if (group.creatorId !== request.member.id || group.groupType !== 'GROUP') throw new Refusal(403)
  return group
}

function remove(groupId: number, memberId: number) {
  const { changes } = run`DELETE FROM groupMembers WHERE groupId = ${groupId} AND memberId = ${memberId}`
  if (!changes) throw new Refusal(404)
  closeRoomTo(memberId, roomOf(groupId))
}

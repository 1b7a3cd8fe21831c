import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  Group,
  PublicGroupContext,
  UserGroupsContext,
} from '../../www/js/clientservices/community/groups.ts'
import type { Member } from '../account/members.ts'
import { checkNickname } from '../account/nicknames.ts'
import { addressOf } from '../ground/addresses.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { field, number, optionalText, pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

/** Communities, chat groups, hope boards, and the chats with coaches and therapists. */
export const groups: Subsystem = {
  // Communities, which all share, have the ids below 1000.
  tables: `
    CREATE TABLE IF NOT EXISTS groups (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      groupType TEXT NOT NULL,
      name TEXT NOT NULL,
      description TEXT,
      creatorId INTEGER REFERENCES members ON DELETE CASCADE,
      code TEXT UNIQUE,
      searchable INTEGER NOT NULL DEFAULT 0,
      curatedCategories TEXT
    );
    INSERT INTO sqlite_sequence (name, seq)
      SELECT 'groups', 1000 WHERE NOT EXISTS (SELECT 1 FROM sqlite_sequence WHERE name = 'groups');
    CREATE TABLE IF NOT EXISTS groupMembers (
      groupId INTEGER NOT NULL REFERENCES groups ON DELETE CASCADE,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      nickname TEXT,
      unseen INTEGER NOT NULL DEFAULT 0,
      PRIMARY KEY (groupId, memberId)
    );
  `,
  welcome: (memberId) => void addGroup({ groupType: 'PERSONAL', name: 'Hope board', creatorId: memberId }),
  context: ({ id }) => ({
    userGroupsContext: userGroups(id),
  }),
  routes(app: FastifyInstance) {
    app.get('/groups/user', ({ member }) => userGroups(member.id))
    app.get('/groups/invites', ({ member }) => invitesOf(member.id))
    app.get('/groups/public', ({ member }): PublicGroupContext => {
      const { userLikes, userShares } = row<Omit<PublicGroupContext, 'publicGroups'>>`
        SELECT count(DISTINCT posts.id) AS userShares, count(postVotes.memberId) AS userLikes
        FROM posts JOIN groups ON groups.id = groupId AND groupType = 'COMMUNITY'
        LEFT JOIN postVotes ON postId = posts.id AND memberId <> posts.creatorId
        WHERE posts.creatorId = ${member.id} AND isArchived = 0`!
      return { publicGroups: communities(), userLikes, userShares }
    })
    app.get<{ Querystring: { ids?: string | string[] } }>('/groups/chatgroups', ({ query }) =>
      openChatGroups([query.ids ?? []].flat().map(Number)),
    )
    app.get('/groups/curated', () => curated())
    app.get<{ Querystring: { query?: string; searchId?: string } }>('/groups/search', ({ query }) => ({
      groups: search(query.query ?? ''),
      searchId: Number(query.searchId),
    }))
    app.get('/groups/:id', (request) => openGroup(request.member, pathNumber(request, 'id')))
    app.get(
      '/groups/private',
      ({ member }) => rows`
      SELECT groups.id AS groupId, practitioners.id AS practitionerId FROM groups
      JOIN groupMembers ON groupMembers.groupId = groups.id AND groupMembers.memberId = ${member.id}
      JOIN practitioners ON practitioners.memberId = groups.creatorId
      WHERE groupType IN ('CLIENT', 'COACH')`,
    )
    app.post('/groups/joinGroup', (request) => joinByCode(request.member, text(request, 'groupCode', 20)))
    app.post('/groups/edit', (request) => editGroup(request))
    app.post('/groups/group/clearNotification', async (request) => {
      run`UPDATE groupMembers SET unseen = 0
        WHERE groupId = ${number(request, 'groupId')} AND memberId = ${request.member.id}`
    })
  },
}

export interface NewGroup {
  groupType: Group['groupType']
  name: string
  creatorId: number
  description?: string
  code?: string
  searchable?: boolean
  curatedCategories?: string
  /** The name of whoever makes it, in this group. */
  nickname?: string
}

/** Answers the id. Whoever makes a group is its first member. */
export function addGroup({ groupType, name, creatorId, ...more }: NewGroup) {
  const { description, code, searchable = false, curatedCategories, nickname } = more
  const { id } =
    run`INSERT INTO groups (groupType, name, description, creatorId, code, searchable, curatedCategories)
    VALUES (${groupType}, ${name}, ${description}, ${creatorId}, ${code}, ${searchable}, ${curatedCategories})`
  joinGroup(id, creatorId, nickname)
  return id
}

export function joinGroup(groupId: number, memberId: number, nickname?: string) {
  run`INSERT INTO groupMembers (groupId, memberId, nickname) VALUES (${groupId}, ${memberId}, ${nickname})
    ON CONFLICT DO NOTHING`
}

/** Where they have no other name than the old one. */
export function renameInGroups({ id, publicName }: Pick<Member, 'id' | 'publicName'>, nickname: string) {
  run`UPDATE groupMembers SET nickname = ${nickname} WHERE memberId = ${id} AND nickname = ${publicName}`
}

/** The member's private group. */
export function hopeBoardOf(memberId: number) {
  return row<{ id: number }>`
    SELECT id FROM groups WHERE groupType = 'PERSONAL' AND creatorId = ${memberId}`?.id
}

/** What the member has not seen yet, by group. */
export function groupNews(memberId: number) {
  const news = rows<{ groupId: number; actions: number }>`
    SELECT groupId, unseen AS actions FROM groupMembers WHERE memberId = ${memberId} AND unseen > 0`
  return Object.fromEntries(news.map((entry) => [entry.groupId, entry]))
}

/** A group in which the member may read and write. Others do not exist for them. */
export function openGroup({ id }: Pick<Member, 'id'>, groupId: number): Group {
  const group = [...groupsOf(id), ...communities(), ...sessionChatsOf(id)].find(
    (other) => other.id === groupId,
  )
  if (!group) throw new Refusal(404)
  return group
}

const userGroups = (memberId: number): UserGroupsContext => ({
  userGroups: groupsOf(memberId),
  pendingInvites: invitesOf(memberId),
})

function invitesOf(memberId: number) {
  const invitations = rows<Group>`
    SELECT groups.id, groupType, groups.name, creatorId, publicName AS nickname FROM groupInvites
    JOIN groups ON groups.id = groupId JOIN members ON members.id = creatorId
    WHERE groupInvites.memberId = ${memberId}`
  return invitations.map((userGroup) => ({ userGroup }))
}

function groupsOf(memberId: number): Group[] {
  return rows<Group>`
    SELECT groups.id, groupType, name, description, creatorId, searchable, curatedCategories, nickname,
      (SELECT avatar FROM members WHERE id = creatorId) AS creatorAvatar,
      iif(creatorId = ${memberId} OR searchable, code, NULL) AS code,
      (SELECT count(*) FROM groupMembers WHERE groupId = groups.id) AS members
    FROM groups JOIN groupMembers ON groupId = groups.id AND memberId = ${memberId} ORDER BY groups.id`.map(
    (group) => ({
      ...group,
      private: true,
      searchable: Boolean(group.searchable),
      curated: group.curatedCategories != null,
    }),
  )
}

/** In their order. */
export function communities(): Group[] {
  return rows<Omit<Group, 'featured'> & { picture: string; featured: number }>`
    SELECT id, groupType, name, description, creatorId, picture, featured FROM groups
    JOIN communities ON groupId = id ORDER BY place`.map(({ picture, featured, ...community }) => {
    const imageUrl = addressOf(`/pictures/communities/${picture}`)
    const images = [384, 768].map((width) => ({ width, image: imageUrl }))
    return { ...community, hollbrin: true, featured: Boolean(featured), imageUrl, images }
  })
}

/** Of the group sessions that the member has signed up for. No list of chats has them. */
function sessionChatsOf(memberId: number) {
  return rows<Group>`SELECT groups.id, groupType, name, creatorId FROM groups
    JOIN appointments ON appointments.groupId = groups.id
    JOIN appointmentMembers ON appointmentId = appointments.id AND memberId = ${memberId}`
}

export const groupWithCode = (code: string) =>
  row<{ id: number }>`SELECT id FROM groups WHERE code = ${code} AND groupType = 'GROUP'`

/** Chat groups that everybody may find, with the codes to join them. */
function openChatGroups(ids: number[]) {
  return rows<Group>`
    SELECT id, groupType, name, description, creatorId, code FROM groups
    WHERE groupType = 'GROUP' AND (searchable OR curatedCategories IS NOT NULL) AND id IN (SELECT value FROM json_each(${JSON.stringify(ids)}))`
}

/** By their names, with the codes to join them. */
function search(text: string) {
  return rows<Group>`
    SELECT id, groupType, name, description, creatorId, code,
      (SELECT count(*) FROM groupMembers WHERE groupId = groups.id) AS members
    FROM groups WHERE groupType = 'GROUP' AND searchable AND instr(lower(name), lower(${text.trim()}))
    ORDER BY name LIMIT 20`
}

/** Chat groups that are offered to everybody, with the code that lets them in. */
function curated(): Group[] {
  return rows<Group>`
    SELECT id, groupType, name, description, creatorId, code, curatedCategories,
      (SELECT avatar FROM members WHERE id = creatorId) AS creatorAvatar,
      (SELECT count(*) FROM groupMembers WHERE groupId = groups.id) AS members
    FROM groups WHERE groupType = 'GROUP' AND curatedCategories IS NOT NULL ORDER BY id`.map((group) => ({
    ...group,
    private: true,
    curated: true,
  }))
}

function joinByCode(member: Member, code: string) {
  const group = groupWithCode(code)
  if (!group) throw new Refusal(404)
  joinGroup(group.id, member.id, member.publicName)
  return openGroup(member, group.id)
}

async function editGroup(request: FastifyRequest) {
  const groupId = number(request, 'groupId')
  const [name, nickname] = [text(request, 'name', 64), text(request, 'nickname', 20)]
  const group = openGroup(request.member, groupId)
  if (group.creatorId !== request.member.id) throw new Refusal(403)
  if (nickname !== group.nickname) checkNickname(request.member, nickname)
  if (row`SELECT 1 FROM groups WHERE name = ${name} AND groupType = 'GROUP' AND id <> ${groupId}`)
    throw new Refusal(409)
  together(() => {
    run`UPDATE groups SET name = ${name}, description = ${optionalText(request, 'description', 2000)},
      searchable = ${field(request, 'searchable') === true} WHERE id = ${groupId}`
    run`UPDATE groupMembers SET nickname = ${nickname}
      WHERE groupId = ${groupId} AND memberId = ${request.member.id}`
  })
}

import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { Group, GroupPost } from '../../www/js/clientservices/community/groups.ts'
import {
  REACTIONS,
  type Reaction,
  type SessionEmoji,
} from '../../www/js/clientservices/sessions/recordings.ts'
import { every } from '../cast/clock.ts'
import { openGroup } from '../community/groups.ts'
import { keepPost } from '../community/posts.ts'
import { roomOf } from '../community/typing.ts'
import { row, rows, run } from '../ground/database.ts'
import { pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import { membersIn, sendToRoom } from '../rooms.ts'
import type { Subsystem } from '../subsystem.ts'

/** What group sessions have beyond other chats: one message that the coach has pinned, and reactions. */
export const sessionChat: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS pinnedPosts (
      groupId INTEGER PRIMARY KEY REFERENCES groups ON DELETE CASCADE,
      postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE
    );
  `,
  routes(app: FastifyInstance) {
    app.get('/groups/:id/posts/pinned', (request, reply) => pinnedIn(sessionOf(request).id) ?? reply.send())
    app.post('/groups/:id/posts/pinned', (request) => {
      const { id: groupId, creatorId } = ownSession(request)
      const postId = keepPost({ groupId, creatorId: creatorId!, title: text(request, 'title', 512) })
      run`INSERT INTO pinnedPosts VALUES (${groupId}, ${postId})
        ON CONFLICT DO UPDATE SET postId = excluded.postId`
      return tell(groupId, pinnedIn(groupId)!)
    })
    app.delete('/groups/:id/posts/pinned', async (request) => {
      const { id: groupId } = ownSession(request)
      const pinned = pinnedIn(groupId)
      run`DELETE FROM pinnedPosts WHERE groupId = ${groupId}`
      if (pinned) tell(groupId, { ...pinned, pinned: false })
    })
    app.post('/groups/:id/emoji', (request) => {
      if (!REACTIONS.includes(request.body as Reaction)) throw new Refusal(400)
      return react(sessionOf(request).id, request.body as Reaction)
    })
  },
  // The others who listen.
  live: () => every(4, () => groupsWithListeners().forEach((id) => react(id, usual[turn++ % usual.length]!))),
}

const usual: Reaction[] = ['HEART', 'UP', 'HAPPY', 'HEART', 'UP', 'HEART', 'SAD', 'UP']
let turn = 0
let lastEmoji = Date.now()

function react(groupId: number, emojiType: Reaction): SessionEmoji {
  const emoji = { id: ++lastEmoji, emojiType }
  sendToRoom(roomOf(groupId), emoji)
  return emoji
}

function tell(groupId: number, post: GroupPost) {
  sendToRoom(roomOf(groupId), { groupPosts: [post] })
  return post
}

function pinnedIn(groupId: number): GroupPost | undefined {
  const pinned = row<GroupPost>`SELECT posts.id, posts.groupId, title, creatorId, createdAt, 0 AS ups, 0 AS score,
    0 AS comments FROM posts JOIN pinnedPosts ON postId = posts.id WHERE pinnedPosts.groupId = ${groupId}`
  return pinned && { ...pinned, pinned: true }
}

function groupsWithListeners() {
  return rows<{ id: number }>`SELECT id FROM groups WHERE groupType = 'GROUP_SESSION'`
    .map(({ id }) => id)
    .filter((id) => membersIn(roomOf(id)).length > 0)
}

function sessionOf(request: FastifyRequest): Group {
  const group = openGroup(request.member, pathNumber(request, 'id'))
  if (group.groupType !== 'GROUP_SESSION') throw new Refusal(404)
  return group
}

/** Only its coach may pin. */
function ownSession(request: FastifyRequest) {
  const group = sessionOf(request)
  if (group.creatorId !== request.member.id) throw new Refusal(403)
  return group
}

import type { FastifyInstance } from 'fastify'
import type { Vote } from '../../www/js/clientservices/community/groups.ts'
import { rows } from '../ground/database.ts'
import { count } from '../ground/input.ts'
import type { Subsystem } from '../subsystem.ts'
import { commentsFor } from './comments.ts'
import { postsFor } from './posts.ts'

const MOST_AT_ONCE = 100

/** What members have written in communities, for everybody to see, and what they like, for nobody else. */
export const profiles: Subsystem = {
  routes(app: FastifyInstance) {
    app.get<Query>('/groups/shares', ({ member, query }) => {
      const { limit, offset, userId = member.id } = placeIn(query)
      const found = rows<{ id: number }>`
        SELECT posts.id FROM posts JOIN communities USING (groupId)
        WHERE creatorId = ${userId} AND isArchived = 0
        ORDER BY createdAt DESC, posts.id DESC LIMIT ${limit} OFFSET ${offset}`
      return found.flatMap(({ id }) => postsFor(member, { postId: id }))
    })
    app.get<Query>('/groups/likes', ({ member, query }) => {
      const { limit, offset } = placeIn(query)
      const found = rows<{ id: number }>`
        SELECT posts.id FROM posts JOIN communities USING (groupId)
        JOIN postVotes ON postId = posts.id AND memberId = ${member.id}
        WHERE creatorId <> ${member.id} AND isArchived = 0
        ORDER BY recordedAt DESC, posts.id DESC LIMIT ${limit} OFFSET ${offset}`
      return found.flatMap(({ id }) => postsFor(member, { postId: id }))
    })
    app.get<Query>('/groups/comments', ({ member, query }) => {
      const { limit, offset, userId = member.id } = placeIn(query)
      const found = rows<{ id: number }>`
        SELECT postComments.id FROM postComments JOIN posts ON posts.id = postId AND posts.isArchived = 0
        JOIN communities USING (groupId)
        WHERE postComments.creatorId = ${userId} AND postComments.isArchived = 0
        ORDER BY postComments.createdAt DESC, postComments.id DESC LIMIT ${limit} OFFSET ${offset}`
      return found.flatMap(({ id }) => commentsFor(member, { commentId: id }))
    })
    app.get<Query>('/groups/userLikes', ({ member, query }) =>
      votes(rows`
        SELECT postId, groupId, recordedAt FROM postVotes JOIN posts ON posts.id = postId
        WHERE memberId = ${member.id} AND postId IN (SELECT value FROM json_each(${idsIn(query)}))`),
    )
    app.get<Query>('/groups/userCommentLikes', ({ member, query }) =>
      votes(rows`
        SELECT commentId AS postCommentId, groupId, recordedAt FROM commentVotes
        JOIN postComments ON postComments.id = commentId JOIN posts ON posts.id = postId
        WHERE memberId = ${member.id} AND commentId IN (SELECT value FROM json_each(${idsIn(query)}))`),
    )
  },
}

interface Query {
  Querystring: { limit?: string; offset?: string; userId?: string; ids?: string | string[] }
}

function placeIn({ limit, offset, userId }: Query['Querystring']) {
  return {
    limit: Math.min(count(limit, 25), MOST_AT_ONCE),
    offset: count(offset),
    userId: userId === undefined ? undefined : count(userId),
  }
}

const idsIn = ({ ids = [] }: Query['Querystring']) => JSON.stringify([ids].flat().map((id) => count(id)))

const votes = (found: Omit<Vote, 'up'>[]): Vote[] => found.map((vote) => ({ ...vote, up: true }))

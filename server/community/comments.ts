/*
 * Keeps comments, their likes and the reports about them, and serves them to the app. Comments are
 * read through `commentsFor`, which leaves out what is archived or hidden from the member, and the
 * routes that act on a single comment find it through `openComment`, so what is left out there is
 * a 404 here. `keepComment` only stores, while `publishComment` also tells of what is new. A new
 * comment by a member goes on to `answerBelow`, whose reply comes back later through
 * `publishComment`.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import type { GroupPostComment, Vote } from '../../www/js/clientservices/community/groups.ts'
import type { Member } from '../account/members.ts'
import { portraitOf } from '../cast/portraits.ts'
import { knownId, rows, run, together } from '../ground/database.ts'
import { count, field, number, optionalNumber, optionalText, pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { answerBelow } from './answers.ts'
import { openPost } from './posts.ts'
import { tellOfComment } from './socialNotifications.ts'

const LONGEST_COMMENT = 512

/** What members say to a post of a community. */
export const comments: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS postComments (
      id INTEGER PRIMARY KEY AUTOINCREMENT,
      postId INTEGER NOT NULL REFERENCES posts ON DELETE CASCADE,
      creatorId INTEGER NOT NULL,
      title TEXT NOT NULL,
      createdAt INTEGER NOT NULL,
      isArchived INTEGER NOT NULL DEFAULT 0,
      localId TEXT
    );
    CREATE INDEX IF NOT EXISTS commentsByPost ON postComments (postId, createdAt);
    CREATE TABLE IF NOT EXISTS commentVotes (
      commentId INTEGER NOT NULL REFERENCES postComments ON DELETE CASCADE,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      recordedAt INTEGER NOT NULL,
      PRIMARY KEY (commentId, memberId)
    );
    CREATE TABLE IF NOT EXISTS commentReports (
      commentId INTEGER NOT NULL REFERENCES postComments ON DELETE CASCADE,
      memberId INTEGER NOT NULL REFERENCES members ON DELETE CASCADE,
      reason TEXT NOT NULL,
      refer INTEGER NOT NULL,
      PRIMARY KEY (commentId, memberId)
    );
    CREATE VIEW hiddenComments AS
      SELECT commentId, memberId FROM commentReports
      UNION ALL SELECT postComments.id, memberId FROM postComments JOIN mutes ON userId = creatorId;
  `,
  routes(app: FastifyInstance) {
    app.get<Query>('/groups/posts/comments/', ({ member, query }) => {
      // Comes before the comments are read, and gives the `groupId` that each vote below is sent
      // with.
      const { id: postId, groupId } = openPost(member, count(query.postId))
      // However many are asked for, a page holds 100 at most.
      const [limit, offset] = [Math.min(count(query.limit, 25), 100), count(query.offset)]
      const postComments = commentsFor(member, { postId, byScore: query.order === 'score', limit, offset })
      // One query for each comment of the page. Each gives one vote or none, since comment and
      // member together are the primary key of `commentVotes`.
      const userVotes = postComments.flatMap(
        ({ id }) => rows<Vote>`SELECT commentId AS postCommentId, ${groupId} AS groupId, recordedAt
          FROM commentVotes WHERE commentId = ${id} AND memberId = ${member.id}`,
      )
      // The table knows no votes down: a row is a like, and a like taken back is a deleted row. So
      // `up` is true for whatever was found.
      return { postComments, userVotes: userVotes.map((vote) => ({ ...vote, up: true })) }
    })
    // `void` keeps the comment itself out of the answer. What counts is whether `openComment`
    // throws.
    app.get(
      '/groups/comment/:id/exists',
      async (request) => void openComment(request.member, pathNumber(request, 'id')),
    )
    app.post('/groups/post/comment', (request) => commentFrom(request))
    app.post('/groups/post/comment/archive', async (request) => {
      const { id } = ownComment(request.member, number(request, 'postCommentId'))
      // The row and its likes stay, but `commentsFor` passes over it from now on, for its writer
      // too. Archiving it a second time therefore ends in a 404.
      run`UPDATE postComments SET isArchived = 1 WHERE id = ${id}`
    })
    app.post('/groups/post/comment/report', async (request) => {
      const { id } = openComment(request.member, number(request, 'postCommentId'))
      // From here on `hiddenComments` holds the comment for this member, so that even a second
      // report by them ends in a 404. The report hides it from nobody else. `refer` counts only if
      // it is exactly true, not if it is the word 'true'.
      run`INSERT INTO commentReports VALUES (${id}, ${request.member.id}, ${text(request, 'reason', 2000)},
        ${field(request, 'refer') === true}) ON CONFLICT DO NOTHING`
    })
    app.post('/groups/post/comment/voteUp', async (request) => {
      const { id } = openComment(request.member, number(request, 'postCommentId'))
      likeComment(id, request.member.id)
    })
    app.post('/groups/post/comment/removeVote', async (request) => {
      const { id } = openComment(request.member, number(request, 'postCommentId'))
      // Where there is no like, nothing is deleted and nothing fails.
      run`DELETE FROM commentVotes WHERE commentId = ${id} AND memberId = ${request.member.id}`
    })
  },
}

interface Query {
  Querystring: Partial<Record<'postId' | 'order' | 'limit' | 'offset', string>>
}

interface Wanted {
  /** Either of them. */
  postId?: number
  commentId?: number
  byScore?: boolean
  limit?: number
  offset?: number
}

/** As one member sees them: without those that they have reported, and of whom they have muted. */
export function commentsFor({ id: memberId }: Pick<Member, 'id'>, wanted: Wanted): GroupPostComment[] {
  // The limit of 1 suits a search by `commentId`. Whoever lists the comments of a post has to pass
  // a limit, or gets a single one.
  const { postId, commentId, byScore = false, limit = 1, offset = 0 } = wanted
  // An id that is left out has to reach SQL as NULL, where `postId = NULL` holds for no row, so
  // that the other id alone decides. Without `byScore` the first sort key is 0 for each row, and
  // the newest comes first. With it, likes of 3, 5 and 3 give the 5, then the newer 3, then the
  // older. The id settles equal times, so that pages do not overlap by chance. A writer who has no
  // row in `members` does not make the comment vanish, thanks to the LEFT JOIN.
  return rows<GroupPostComment>`
    SELECT postComments.id, postId AS groupPostId, groupId, postComments.title, postComments.creatorId,
      postComments.createdAt, iif(postComments.creatorId = ${memberId}, postComments.localId, NULL) AS localId,
      publicName AS creatorNickname, avatar AS creatorAvatar,
      (SELECT count(*) FROM commentVotes WHERE commentId = postComments.id) AS ups
    FROM postComments JOIN posts ON posts.id = postId
    LEFT JOIN members ON members.id = postComments.creatorId
    WHERE postComments.isArchived = 0 AND (postId = ${postId} OR postComments.id = ${commentId})
      AND postComments.id NOT IN (SELECT commentId FROM hiddenComments WHERE memberId = ${memberId})
    ORDER BY iif(${byScore}, ups, 0) DESC, postComments.createdAt DESC, postComments.id DESC
    LIMIT ${limit} OFFSET ${offset}`.map((comment) => ({
    ...comment,
    creatorAvatar: portraitOf(comment.creatorId) ?? comment.creatorAvatar,
    score: comment.ups,
  }))
}

/** One that the member may see. */
function openComment(member: Pick<Member, 'id'>, commentId: number) {
  const [comment] = commentsFor(member, { commentId })
  if (!comment) throw new Refusal(404)
  // The result is dropped. The call is there so that `openPost` has its say about the post as
  // well.
  openPost(member, comment.groupPostId)
  return comment
}

/**
 * Who may not see the comment gets a 404, and only who sees it but has not written it gets a 403.
 */
function ownComment(member: Member, commentId: number) {
  const comment = openComment(member, commentId)
  if (comment.creatorId !== member.id) throw new Refusal(403)
  return comment
}

/**
 * Serves both a change and a new comment: with a `postCommentId` it changes that one, and without
 * one, or with 0, it writes a new one below `postId`.
 */
async function commentFrom(request: FastifyRequest) {
  const { member } = request
  if (!member.emailVerifiedAt || member.banned) throw new Refusal(403)
  const title = text(request, 'title', LONGEST_COMMENT)
  const commentId = optionalNumber(request, 'postCommentId')
  if (commentId) {
    ownComment(member, commentId)
    // Only the words change. Time and likes stay, nobody is told again, and no answer follows.
    run`UPDATE postComments SET title = ${title} WHERE id = ${commentId}`
    return openComment(member, commentId)
  }
  const { id: postId } = openPost(member, number(request, 'postId'))
  const localId = optionalText(request, 'localId', 64)
  // Has to be asked before `publishComment`, which stores the local id: afterwards even a new
  // comment would count as repeated and get no answer. The same local id sent twice gives the
  // first comment both times, with its first words.
  const isRepeated = !!knownId('postComments', { creatorId: member.id }, localId)
  const id = publishComment({ postId, creatorId: member.id, title, localId })
  if (!isRepeated) answerBelow(postId, member, title, (memberId) => likeComment(id, memberId))
  return openComment(member, id)
}

/**
 * A second like by the same member changes nothing, and the time of the first one stays.
 */
function likeComment(commentId: number, memberId: number) {
  run`INSERT INTO commentVotes VALUES (${commentId}, ${memberId}, ${Date.now()}) ON CONFLICT DO NOTHING`
}

/**
 * `localId` is looked up together with `creatorId`, so it has to be unique only among the comments
 * of one writer. `createdAt` is for talk that is put into the past, and is now if left out.
 */
export interface NewComment {
  postId: number
  creatorId: number
  title: string
  localId?: string | null
  createdAt?: number
}

/** Answers the id. A comment that is known by its local id is not kept twice. */
export function keepComment({ postId, creatorId, title, localId, createdAt = Date.now() }: NewComment) {
  const known = knownId('postComments', { creatorId }, localId)
  if (known) return known
  // Both inserts belong together: after the first alone, the comment would stand there with 0
  // likes instead of 1.
  return together(() => {
    const { id } = run`INSERT INTO postComments (postId, creatorId, title, createdAt, localId)
      VALUES (${postId}, ${creatorId}, ${title}, ${createdAt}, ${localId})`
    // Whoever writes one likes it.
    run`INSERT INTO commentVotes VALUES (${id}, ${creatorId}, ${createdAt})`
    return id
  })
}

/** Keeps a new comment, and tells whom it answers. */
export function publishComment(comment: NewComment) {
  // Asked before `keepComment`, for then the local id would be known in any case. `tellOfComment`
  // gets only the id, so the comment has to be stored by the time it is called.
  const isRepeated = !!knownId('postComments', { creatorId: comment.creatorId }, comment.localId)
  const id = keepComment(comment)
  if (!isRepeated) tellOfComment(id)
  return id
}

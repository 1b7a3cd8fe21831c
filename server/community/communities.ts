import { readFileSync } from 'node:fs'
import type { FastifyInstance } from 'fastify'
import { open } from '../account/sessions.ts'
import { castId } from '../cast/cast.ts'
import { every } from '../cast/clock.ts'
import { people } from '../cast/people.ts'
import { row, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { keepComment, publishComment } from './comments.ts'
import { communityList, type Community } from './communityList.ts'
import { fresh, replies } from './communityTalk/fresh.ts'
import { keepPost, likePost } from './posts.ts'

const MINUTE = 60_000
const PAST = 170 * DAY
/** There, every post is a step that somebody has done. */
const STEPS = 3

/** The public communities, with half a year of posts, and what the cast goes on telling each other there. */
export const communityTalk: Subsystem = {
  // What makes a group a community.
  tables: `
    CREATE TABLE IF NOT EXISTS communities (
      groupId INTEGER PRIMARY KEY REFERENCES groups ON DELETE CASCADE,
      place INTEGER NOT NULL,
      picture TEXT NOT NULL,
      featured INTEGER NOT NULL
    );
  `,
  firstData() {
    for (const { past, ...community } of communityList) {
      addCommunity(community)
      tell(community.id, past)
    }
  },
  routes(app: FastifyInstance) {
    app.get<{ Params: { name: string } }>('/pictures/communities/:name', open, ({ params }, reply) => {
      if (!communityList.some(({ picture }) => picture === params.name)) throw new Refusal(404)
      const drawing = readFileSync(new URL(`pictures/communities/${params.name}.svg`, import.meta.url))
      return reply.type('image/svg+xml').header('Cache-Control', 'max-age=86400').send(drawing)
    })
  },
  live() {
    let [posted, replied, liked] = [0, 0, 0]
    every(110, () => {
      const [groupId, firstName, title] = fresh[posted++ % fresh.length]!
      const creatorId = castId(firstName)
      const isSaid = row`SELECT 1 FROM posts WHERE groupId = ${groupId} AND title = ${title}`
      if (creatorId && !isSaid) post(groupId, creatorId, title)
    })
    every(70, () => {
      const [firstName, title] = replies[replied++ % replies.length]!
      const [creatorId, latest] = [castId(firstName), latestByCast(replied)]
      if (!creatorId || !latest || latest.creatorId === creatorId) return
      const isSaid = row`SELECT 1 FROM postComments WHERE postId = ${latest.id} AND title = ${title}`
      if (!isSaid) publishComment({ postId: latest.id, creatorId, title })
    })
    every(25, () => {
      const [memberId, latest] = [castId(people[liked++ % people.length]!.firstName), latestByCast(liked)]
      if (memberId && latest) likePost(latest.id, memberId)
    })
  },
}

function addCommunity({ id, name, description, picture, featured = false }: Omit<Community, 'past'>) {
  run`INSERT INTO groups (id, groupType, name, description) VALUES (${id}, 'COMMUNITY', ${name}, ${description})`
  run`INSERT INTO communities SELECT ${id}, count(*), ${picture}, ${featured} FROM communities`
}

/**
 * One of the last posts that the cast has written to each other: another one each time. What somebody has written on a
 * phone, signed in as one of them, is answered like any member's.
 */
function latestByCast(turn: number) {
  return row<{ id: number; creatorId: number }>`
    SELECT posts.id, posts.creatorId FROM posts
    JOIN groups ON groups.id = groupId AND groupType = 'COMMUNITY'
    JOIN castMembers ON memberId = posts.creatorId
    WHERE isArchived = 0 AND localId IS NULL ORDER BY posts.createdAt DESC LIMIT 1 OFFSET ${turn % 10}`
}

/** Puts one of `communityTalk/` into a community: `21 Maren:` writes a post at nine in the evening, `- Ruth:` answers. */
function tell(groupId: number, past: string) {
  const talks = past.trim().split(/\n(?!- )/)
  talks.forEach((talk, index) => {
    const [opening = '', ...answers] = talk.split('\n- ')
    const [, hour, name = '', title = ''] = /^(\d+) ([^:]+): (.*)$/.exec(opening)!
    const createdAt = timeOf(1 - (index + 1) / talks.length, Number(hour))
    const creatorId = castId(name)
    if (!creatorId) return
    const postId = post(groupId, creatorId, title, createdAt)
    answers.forEach((answer, place) => {
      const [, speaker = '', words = ''] = /^([^:]+): (.*)$/.exec(answer)!
      const answeredAt = Math.min(createdAt + (place + 1) * (20 + (words.length % 40)) * MINUTE, Date.now())
      const speakerId = castId(speaker)
      if (speakerId) keepComment({ postId, creatorId: speakerId, title: words, createdAt: answeredAt })
    })
    const likes = 2 + answers.length * 3 + (title.length % 7)
    for (let place = 0; place < likes; place++) {
      const memberId = castId(people[(title.length + place * 7) % people.length]!.firstName)
      if (memberId) likePost(postId, memberId, createdAt + (place + 1) * MINUTE)
    }
  })
}

/** The closer to today, the more was written. */
function timeOf(distance: number, hour: number) {
  const time = new Date(Date.now() - PAST * distance ** 1.5).setHours(hour, (hour * 17) % 60, 0, 0)
  return time > Date.now() - 2 * 60 * MINUTE ? time - DAY : time
}

function post(groupId: number, creatorId: number, title: string, createdAt = Date.now()) {
  const step = { title, difficulty: title.length % 8, createdAt, achievedRecordedAt: createdAt }
  const postData = { type: 'Experiment', version: '1', data: JSON.stringify(step) }
  const rows = Object.entries(postData).map(([name, value]) => ({ name, value }))
  return keepPost({ groupId, creatorId, title, createdAt, postData: groupId === STEPS ? rows : [] })
}

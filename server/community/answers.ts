import type { Group } from '../../www/js/clientservices/community/groups.ts'
import type { Member } from '../account/members.ts'
import { castId } from '../cast/cast.ts'
import { after } from '../cast/clock.ts'
import { people } from '../cast/people.ts'
import { row, rows } from '../ground/database.ts'
import { membersIn } from '../rooms.ts'
import { publishComment } from './comments.ts'
import { publish } from './posts.ts'
import { inDanger, topicOf, voices } from './talk/lines.ts'
import { roomOf, startTyping } from './typing.ts'

/** Whom nobody has given words to does not answer. */
const speakers = () =>
  Object.entries(voices).map(([firstName, voice]) => ({
    id: castId(firstName),
    voice,
    isAtWork: isAtWork(firstName),
  }))
const isAtWork = (name: string) => people.some(({ firstName, work }) => firstName === name && work)

/** So that nobody says the same twice in a row. */
let turns = 0

/** Somebody of the group reads what a member has written, and is seen to type before the answer comes. */
export function answerTo({ id: groupId, groupType }: Group, member: Member, text: string) {
  if (!['GROUP', 'COACH', 'CLIENT'].includes(groupType)) return
  const here = rows<{ memberId: number }>`SELECT memberId FROM groupMembers WHERE groupId = ${groupId}`
  const others = speakers().filter(
    ({ id }) => id && id !== member.id && here.some(({ memberId }) => memberId === id),
  )
  if (others.length === 0) return
  const latest = () => row<{ id: number }>`SELECT max(id) AS id FROM posts WHERE groupId = ${groupId}`!.id
  const answered = latest()
  const { speaker, line } = nextAnswer(others, text, groupType === 'GROUP' ? 'group' : 'careTeam')
  // Who goes on writing gets one answer, to the last message.
  const isWanted = () => latest() === answered
  after(2, () => isWanted() && startTyping(groupId, speaker), member.id)
  // Who has gone on to something else finds their name.
  const isGone = () => groupType === 'GROUP' && !membersIn(roomOf(groupId)).includes(member.id)
  const words = () => (isGone() ? `@${member.publicName} ${line}` : line)
  after(2 + secondsFor(line), () => isWanted() && say(groupId, speaker, words()), member.id)
}

/** In a community somebody likes what a member has written, and somebody says something to it. */
export function answerBelow(postId: number, member: Member, text: string, like: (memberId: number) => void) {
  const others = speakers().filter(({ id, isAtWork }) => id && id !== member.id && !isAtWork)
  if (others.length === 0) return
  const { speaker, line } = nextAnswer(others, text, 'group')
  const title = `@${member.publicName} ${line}`
  after(5, () => like(speaker), member.id)
  after(8 + secondsFor(line), () => publishComment({ postId, creatorId: speaker, title }), member.id)
}

function nextAnswer(others: ReturnType<typeof speakers>, text: string, place: keyof typeof inDanger) {
  const turn = turns++
  const { id, voice } = others[turn % others.length]!
  const topic = topicOf(text)
  const choice = topic === 'danger' ? [inDanger[place]] : voice[topic]
  return { speaker: id!, line: choice[Math.floor(turn / others.length) % choice.length]! }
}

/** They type first. */
export function speakUp(groupId: number, speaker: number, line: string) {
  startTyping(groupId, speaker)
  after(secondsFor(line), () => say(groupId, speaker, line))
}

function say(groupId: number, creatorId: number, title: string) {
  publish({ groupId, creatorId, title })
}

/** To write a line, with quick thumbs. */
const secondsFor = (line: string) => Math.min(3 + Math.round(line.length / 20), 9)

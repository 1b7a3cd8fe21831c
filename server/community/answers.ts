import type { Group } from '../../www/js/clientservices/community/groups.ts'
import type { Member } from '../account/members.ts'
import { castId } from '../cast/cast.ts'
import { after } from '../cast/clock.ts'
import { everyone } from '../cast/people.ts'
import { row, rows } from '../ground/database.ts'
import { membersIn } from '../rooms.ts'
import { publishComment } from './comments.ts'
import { publish } from './posts.ts'
import { carefulAnswer } from './talk/carefulAnswers.ts'
import { topicOf, voices, type Topic } from './talk/lines.ts'
import { roomOf, startTyping } from './typing.ts'

/**
 * Whom nobody has given words to does not answer, but no coach or therapist passes over danger. Whom the member has
 * hidden there would not be heard.
 */
function speakersOn(topic: Topic, member: Member, groupId: number) {
  const hidden = rows<{ userId: number }>`
    SELECT userId FROM hiddenPeople WHERE memberId = ${member.id} AND groupId = ${groupId}`
  const unheard = [undefined, member.id, ...hidden.map(({ userId }) => userId)]
  return everyone
    .filter(({ firstName, work }) => voices[firstName] || (topic === 'danger' && work))
    .map(({ firstName, work }) => ({ id: castId(firstName), voice: voices[firstName], isAtWork: !!work }))
    .filter(({ id }) => !unheard.includes(id))
}

/** So that nobody says the same twice in a row. */
let turns = 0

/** Somebody of the group reads what a member has written, and is seen to type before the answer comes. */
export function answerTo({ id: groupId, groupType }: Group, member: Member, text: string) {
  if (!['GROUP', 'COACH', 'CLIENT'].includes(groupType)) return
  const topic = topicOf(text)
  const here = rows<{ memberId: number }>`SELECT memberId FROM groupMembers WHERE groupId = ${groupId}`
  const others = speakersOn(topic, member, groupId).filter(({ id }) =>
    here.some(({ memberId }) => memberId === id),
  )
  if (others.length === 0) return
  const latest = () =>
    row<{ id: number }>`
      SELECT max(id) AS id FROM posts WHERE groupId = ${groupId} AND creatorId = ${member.id}`!.id
  const answered = latest()
  const { speaker, line } = nextAnswer(others, topic, member)
  const isSaid = () =>
    row`SELECT 1 FROM posts WHERE groupId = ${groupId} AND id > ${answered} AND instr(title, ${line})`
  // Who goes on writing gets one answer: to the last message, or to danger, even if "sorry" follows.
  const isWanted = () => (topic === 'danger' ? !isSaid() : latest() === answered)
  after(2, () => isWanted() && startTyping(groupId, speaker), member.id)
  // Who has gone on to something else finds their name.
  const isGone = () => groupType === 'GROUP' && !membersIn(roomOf(groupId)).includes(member.id)
  const words = () => (isGone() ? `@${member.publicName} ${line}` : line)
  const pause = topic === 'danger' ? 1 : secondsFor(line)
  after(2 + pause, () => isWanted() && say(groupId, speaker, words()), member.id)
}

/** In a community somebody likes what they have understood, and somebody says something to it. */
export function answerBelow(postId: number, member: Member, text: string, like: (memberId: number) => void) {
  const topic = topicOf(text)
  const { groupId } = row<{ groupId: number }>`SELECT groupId FROM posts WHERE id = ${postId}`!
  const others = speakersOn(topic, member, groupId).filter(({ isAtWork }) => !isAtWork)
  if (others.length === 0) return
  const { speaker, line } = nextAnswer(others, topic, member)
  const title = `@${member.publicName} ${line}`
  if (!['danger', 'medicine', 'question', 'anything'].includes(topic))
    after(5, () => like(speaker), member.id)
  const pause = topic === 'danger' ? 3 : 8 + secondsFor(line)
  after(pause, () => publishComment({ postId, creatorId: speaker, title }), member.id)
}

function nextAnswer(others: ReturnType<typeof speakersOn>, topic: Topic, member: Member) {
  const turn = turns++
  const { id, voice } = others[turn % others.length]!
  const choice =
    topic === 'danger' || topic === 'medicine' ? [carefulAnswer(topic, member.id)] : voice![topic]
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

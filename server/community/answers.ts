import type { Group } from '../../www/js/clientservices/community/groups.ts'
import type { Member } from '../account/members.ts'
import { castId } from '../cast/cast.ts'
import { after } from '../cast/clock.ts'
import { row, rows } from '../ground/database.ts'
import { publish } from './posts.ts'
import { inDanger, topicOf, voices } from './talk/lines.ts'
import { startTyping } from './typing.ts'

/** Whom nobody has given words to does not answer. */
const speakers = () =>
  Object.keys(voices).map((firstName) => ({ firstName, id: castId(firstName), voice: voices[firstName]! }))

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
  const turn = turns++
  const { id: speaker, voice } = others[turn % others.length]!
  const topic = topicOf(text)
  const choice = topic === 'danger' ? [inDanger[groupType === 'GROUP' ? 'group' : 'careTeam']] : voice[topic]
  const line = choice[Math.floor(turn / others.length) % choice.length]!
  // Who goes on writing gets one answer, to the last message.
  const isWanted = () => latest() === answered
  after(2, () => isWanted() && startTyping(groupId, speaker!))
  after(2 + secondsFor(line), () => isWanted() && say(groupId, speaker!, line))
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

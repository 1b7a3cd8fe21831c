import { memberById } from '../account/members.ts'
import { connect } from '../careTeam/connections.ts'
import { castId } from '../cast/cast.ts'
import { every } from '../cast/clock.ts'
import { row, run } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { membersIn } from '../rooms.ts'
import type { FirstPeople, Subsystem } from '../subsystem.ts'
import { speakUp } from './answers.ts'
import { addGroup, joinGroup, type NewGroup } from './groups.ts'
import { keepPost } from './posts.ts'
import { circles } from './talk/circles.ts'
import { small } from './talk/lines.ts'
import { nightOwls, sundayWalkers, withCoach, withTherapist } from './talk/past.ts'
import { roomOf } from './typing.ts'

const HOUR = 60 * 60_000
const MINUTE = 60_000

/** The chats of the sample member, and what the others say there of their own accord. */
export const chats: Subsystem = {
  firstData({ member, coach, therapist }: FirstPeople) {
    const coachChat = connect(member, coach)
    tell(coachChat, withCoach)
    // Noa's last question.
    run`UPDATE groupMembers SET unseen = 1 WHERE groupId = ${coachChat} AND memberId = ${member}`
    tell(connect(member, therapist), withTherapist)
    const walkers = gather({ name: 'Sunday walkers', owner: 'Robin', code: 'WALK27' }, [
      ...['Maren', 'Theo', 'Amina', 'Sam', 'Ruth'],
    ])
    tell(walkers, sundayWalkers)
    const owls = gather({ name: 'Night owls', owner: 'Sam', code: 'OWLS24', searchable: true }, [
      ...['Nadia', 'Elena', 'Jonah', 'Connor', 'Ivy', 'Robin'],
    ])
    tell(owls, nightOwls)
    for (const circle of circles) tell(gather(circle, circle.others), circle.past)
  },
  live() {
    const ofCircles = circles.map(({ name, fresh }) => [name, fresh] as const)
    for (const [name, lines] of [...Object.entries(small), ...ofCircles]) {
      let next = 0
      every(95, () => {
        const group = row<{ id: number }>`SELECT id FROM groups WHERE name = ${name} AND groupType = 'GROUP'`
        // Nobody talks to an empty room for hours.
        if (!group || membersIn(roomOf(group.id)).length === 0) return
        const [firstName, line] = lines[next++ % lines.length]!
        const speaker = castId(firstName)
        if (speaker) speakUp(group.id, speaker, line)
      })
    }
  },
}

function gather(
  { owner, ...group }: Omit<NewGroup, 'groupType' | 'creatorId'> & { owner: string },
  others: string[],
) {
  const creatorId = castId(owner)!
  const nickname = memberById(creatorId)!.publicName
  const id = addGroup({ groupType: 'GROUP', creatorId, nickname, ...group })
  for (const firstName of others) {
    const memberId = castId(firstName)
    if (memberId) joinGroup(id, memberId, memberById(memberId)!.publicName)
  }
  return id
}

/** Puts a conversation of `talk/past.ts` into a group. */
function tell(groupId: number, conversation: string) {
  let createdAt = 0
  for (const line of conversation.trim().split('\n')) {
    const [, days, hour] = /^(\d+) (\d+)$/.exec(line) ?? []
    if (days) {
      const midnight = new Date(Date.now() - Number(days) * DAY).setHours(0, 0, 0, 0)
      createdAt = midnight + Number(hour) * HOUR
      continue
    }
    const [, name = '', title = ''] = /^([^:]+): (.*)$/.exec(line)!
    const creatorId = name === '*' ? 0 : castId(name)
    createdAt += 2 * MINUTE
    if (creatorId !== undefined) keepPost({ groupId, creatorId, title, createdAt })
  }
}

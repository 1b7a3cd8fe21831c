import { readFileSync } from 'node:fs'
import type { HabitDataEntry } from '../../www/js/clientservices/habits/habit.ts'
import { allSteps, isAchieved } from '../../www/js/clientservices/goals/goal.ts'
import { rows } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { goalContextOf } from '../goals/goalRecords.ts'
import { catalogue, MOOD } from '../habits/catalogue.ts'
import { quotePicture } from '../pictures/pictures.ts'
import type { Subsystem } from '../subsystem.ts'
import type { GroupPostData } from '../../www/js/clientservices/community/groups.ts'
import { hopeBoardOf } from './groups.ts'
import { keepPost } from './posts.ts'
import { keepPicture } from './uploads.ts'

/** Weeks in which the sample member has found something worth keeping. */
export const hopeBoard: Subsystem = {
  firstData({ member }) {
    const put = (ago: number, title: string, type?: string, data: Record<string, string> = {}) =>
      keepPost({
        groupId: hopeBoardOf(member)!,
        creatorId: member,
        title,
        postData: type ? rowsOf({ type, version: '1', ...data }) : [],
        createdAt: Date.now() - ago * DAY,
      })
    const picture = (name: string) => ({
      path: keepPicture(member, readFileSync(new URL(`pictures/${name}.jpg`, import.meta.url))),
    })
    const steps = allSteps(goalContextOf(member).accountSubGoals).filter(isAchieved)

    for (const step of [steps[0], steps.at(-1)])
      if (step)
        put((Date.now() - step.achievedRecordedAt!) / DAY, '', 'Experiment', { data: JSON.stringify(step) })

    put(40, 'Things that were hard once: the phone, the stairs, saying no. I do them every week now.')
    put(33, '', 'Image', { imageURL: quotePicture(3, 'en') })
    put(24, 'The river does not hurry, and it gets there.')
    put(19, 'Miso on the window sill. She has no plans at all.', 'Image', picture('evening-at-the-window'))
    put(13, 'A week that began at the bottom. Look where it ended.', 'Mood', moodsOf(member, 20))
    put(
      9,
      'My sister called just to tell me about her tomatoes. Forty minutes of tomatoes. I laughed out loud.',
    )
    put(
      2,
      'Noa said it, I wrote it down, and now it hangs where the milk is.',
      'Image',
      picture('note-on-the-fridge'),
    )
    put(1, 'I sang the low part alone.')
  },
}

const rowsOf = (data: Record<string, string>): GroupPostData[] =>
  Object.entries(data).map(([name, value]) => ({ name, value }))

/** A week as the phone of its author had it. */
function moodsOf(memberId: number, ago: number) {
  const start = new Date(Date.now() - ago * DAY)
  start.setHours(0, 0, 0, 0)
  const values = catalogue.find(({ id }) => id === MOOD)!.habitValues
  const entries = rows<{
    habitValueId: number
    habitSubValueIds: string
    experiencedAt: number
    notes?: string
  }>`
    SELECT habitValueId, habitSubValueIds, experiencedAt, notes FROM habitEntries
    WHERE memberId = ${memberId} AND habitId = ${MOOD}
      AND experiencedAt BETWEEN ${start.getTime()} AND ${start.getTime() + 7 * DAY} ORDER BY experiencedAt`
  const asShared = entries.map(({ habitValueId, habitSubValueIds, experiencedAt, notes }) => {
    const { valueInt, valueString } = values.find(({ id }) => id === habitValueId)!
    return {
      habitValueId,
      valueInt,
      valueString,
      habitSubValueIds: JSON.parse(habitSubValueIds) as number[],
      experiencedAt,
      experiencedAtStr: String(new Date(experiencedAt)),
      recordedAt: experiencedAt,
      habitDataNotes: { notes },
    } satisfies HabitDataEntry
  })
  return { data: JSON.stringify(asShared), startDate: String(start), numberOfDays: '7' }
}

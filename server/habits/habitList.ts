import type { FastifyInstance } from 'fastify'
import { knownId, together } from '../ground/database.ts'
import { field, optionalNumber, optionalText } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { catalogue, MOOD } from './catalogue.ts'
import { fillOtherHabits } from './firstEntries.ts'
import {
  addOwnHabit,
  changeOwnHabit,
  deleteOwnHabit,
  ownHabitIn,
  ownHabitTables,
  type OwnHabit,
} from './ownHabits.ts'
import { habitGoalTables, habitsFor, setGoal, setPlace, track, untrack } from './trackedHabits.ts'

/** The first member can still add alcohol and hobbies. */
const leftOut = [7, 13]

/** Members choose what they track, in which order and with which goals, and make habits of their own. */
export const habitList: Subsystem = {
  tables: ownHabitTables + habitGoalTables,
  firstData({ member }) {
    const own = [
      {
        name: 'Screens off before bed',
        goalOrdinal: 2,
        goalMinimized: false,
        habitValues: ['Not at all', '15 minutes', '30 minutes', 'An hour'].map((valueString) => ({
          valueString,
        })),
      },
      {
        name: 'Called someone I like',
        goalOrdinal: 1,
        goalMinimized: false,
        habitValues: ['Not today', 'Wrote a message', 'Yes'].map((valueString) => ({ valueString })),
      },
    ]
    for (const { id } of catalogue) if (!leftOut.includes(id)) track(member, id)
    for (const habit of own) track(member, createHabit(member, null, habit))
    fillOtherHabits(member)
  },
  routes(app: FastifyInstance) {
    const add = (memberId: number, ids: unknown[]) =>
      together(() => ids.forEach((id) => track(memberId, knownHabit(memberId, id))))

    app.post('/habits/account/add', async ({ member, body }) => add(member.id, [body]))
    app.post('/habits/account/addHabits', async ({ member, body }) => {
      if (!Array.isArray(body)) throw new Refusal(400)
      add(member.id, body)
    })
    app.post('/habits/account/remove', async ({ member, body }) => {
      if (body === MOOD) throw new Refusal(400)
      together(() => untrack(member.id, knownHabit(member.id, body)))
    })
    app.post('/habits/account/delete', async ({ member, body }) =>
      together(() => {
        const id = knownHabit(member.id, body)
        deleteOwnHabit(member.id, id)
        untrack(member.id, id)
      }),
    )
    app.post('/habits/account/reorder', async ({ member, body }) => {
      if (!Array.isArray(body) || !body.every((each) => Number.isSafeInteger(each?.ordinate)))
        throw new Refusal(400)
      together(() =>
        body.forEach(({ habitId, ordinate }) =>
          setPlace(member.id, knownHabit(member.id, habitId), ordinate),
        ),
      )
    })
    app.post('/habits/account/updateGoal', async (request) =>
      setGoal(
        request.member.id,
        knownHabit(request.member.id, field(request, 'habitId')),
        field(request, 'goalOrdinal'),
      ),
    )
    app.post('/habits/create', (request) => {
      const { member, body } = request
      const id = createHabit(member.id, optionalText(request, 'localId', 100), ownHabitIn(body))
      return habitsFor(member.id).find((habit) => habit.id === id)
    })
    app.post('/habits/edit', (request) => {
      const { member, body } = request
      const id = optionalNumber(request, 'id') ?? 0
      saveOwnHabit(member.id, id, ownHabitIn(body))
      return habitsFor(member.id).find((habit) => habit.id === id)
    })
  },
}

function knownHabit(memberId: number, id: unknown) {
  const habit = habitsFor(memberId).find((habit) => habit.id === id)
  if (!habit) throw new Refusal(404)
  return habit.id
}

/** When the same habit comes again, its newer content counts. */
function createHabit(memberId: number, localId: string | null, habit: OwnHabit) {
  return together(() => {
    const id = knownId('ownHabits', { memberId }, localId) ?? addOwnHabit(memberId, localId, habit)
    saveOwnHabit(memberId, id, habit)
    return id
  })
}

function saveOwnHabit(memberId: number, id: number, habit: OwnHabit) {
  together(() => {
    changeOwnHabit(memberId, id, habit)
    setGoal(memberId, id, habit.goalOrdinal)
  })
}

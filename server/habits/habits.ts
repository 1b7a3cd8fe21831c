/*
 * Joins what the server keeps about habits into a list of subsystems, each with its tables, routes
 * or steps for a new member. A request's body goes through a reader such as ratingsIn or entryId,
 * which refuses bad input, before the functions for entries see it with the id of the signed-in
 * member. The context gives the app its starting state from the same tables that the routes
 * change.
 */
import type { FastifyInstance, FastifyRequest } from 'fastify'
import { DAY, dayNamer } from '../ground/days.ts'
import { field, number, optionalText } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { MOOD } from './catalogue.ts'
import { deleteEntry, entriesSince, entryTables, keepRatings, sentRatingTables, setNotes } from './entries.ts'
import { feelings, feelingsOf } from './feelings.ts'
import { addFeelings, addFirstEntries } from './firstEntries.ts'
import { habitList } from './habitList.ts'
import { LONGEST_NOTE, ratingsIn } from './ratings.ts'
import { habitsFor, trackedHabits, trackedHabitTables, trackFirstHabits } from './trackedHabits.ts'

/** Which habits a member tracks, and how they were rated. */
const ratedHabits: Subsystem = {
  tables: trackedHabitTables + entryTables,
  welcome: trackFirstHabits,
  firstData: ({ member }) => addFirstEntries(member),
  context({ id }) {
    const tracked = trackedHabits(id)
    return {
      habitContext: {
        habitValues: tracked.map((habit) =>
          habit.id === MOOD ? { ...habit, habitSubValues: feelingsOf(id) } : habit,
        ),
        habitData: entriesSince(id, Date.now() - 30 * DAY),
      },
      potentialHabits: habitsFor(id).filter((habit) => !tracked.some((other) => other.id === habit.id)),
    }
  },
  routes(app: FastifyInstance) {
    app.get('/habits/habitData', (request) => {
      const { startDate, endDate } = request.query as Record<string, string>
      if (!startDate || !endDate) throw new Refusal(400)
      const dayOf = dayNamer(request)
      // Reads from time 0 and filters afterwards, because dayOf decides for this request which day
      // a moment belongs to. The start is included and the end is not, so two equal dates give an
      // empty list.
      return entriesSince(request.member.id, 0).filter(({ experiencedAt }) => {
        const day = dayOf(experiencedAt)
        return day >= startDate && day < endDate
      })
    })
    // New and changed ratings take the same way. ratingsIn checks the whole list before
    // keepRatings runs, so one bad rating refuses the request with nothing stored.
    for (const path of ['/habits/multiRecord', '/habits/multiUpdate'])
      app.post(path, ({ member, body }) => keepRatings(member.id, ratingsIn(body)))
    app.post('/habits/offline', (request) =>
      keepRatings(request.member.id, ratingsIn(field(request, 'data'))),
    )
    app.post('/habits/deleteHabitData', async (request) => deleteEntry(request.member.id, entryId(request)))
    app.post('/habits/updateNotes', async (request) =>
      setNotes(request.member.id, entryId(request), optionalText(request, 'notes', LONGEST_NOTE)),
    )
  },
}

const entryId = (request: FastifyRequest) => number(request, 'habitDataId')

export const habits: Subsystem[] = [
  ratedHabits,
  { ...feelings, firstData: ({ member }) => addFeelings(member) },
  { tables: sentRatingTables },
  habitList,
]

import { expect, it } from 'vitest'
import type { SubGoal } from './goal.ts'
import { summarize } from './goalSummary.ts'
import { inStepOrder, nextOpenStep, nextStepToRate } from './steps.ts'

const [monday, tuesday] = [1, 2]
const step = (title: string, difficulty: number, createdAt = monday, rating?: number): SubGoal => ({
  ...{ goalId: 1, title, day: '2027-03-05', difficulty, createdAt },
  ...(rating && { actualDifficulty: rating, achievedRecordedAt: 3 }),
})
const homework = step('homework', -1)
const [early, late] = [step('early', 3, monday), step('late', 3, tuesday)]
const hard = step('hard', 7)
const done = step('done', 2, monday, 4)
const unplanned = step('unplanned', 0)

it('lists what the care team has set first, then the hardest, then the newest', () => {
  const titles = inStepOrder([unplanned, early, done, hard, late, homework]).map(({ title }) => title)
  expect(titles).toEqual(['homework', 'hard', 'late', 'early', 'done', 'unplanned'])
})

it.each([
  ['the easiest, and of equal ones the oldest', [hard, late, early, done, homework], 'early', 'early'],
  ['one without a difficulty only where nothing is rated', [hard, unplanned], 'unplanned', 'hard'],
  ['one of the care team when there is no other', [done, homework], 'homework', undefined],
  ['none when all is done', [done], undefined, undefined],
])('offers as the next step %s', (_, steps, open, toRate) => {
  expect([nextOpenStep(steps)?.title, nextStepToRate(steps)?.title]).toEqual([open, toRate])
})

it('counts the steps of a goal, also those that still name it by the id of this phone', () => {
  const goal = { id: 1, localId: 'mine', title: 'Goal', color: 'green', createdAt: 1 }
  const steps = [done, { ...early, goalId: 'mine' }, { ...hard, goalId: 2 }]
  const [other, first] = summarize({
    accountGoals: [goal, { ...goal, id: 3, localId: undefined, title: 'Newer' }],
    accountSubGoals: { '2027-03-05': steps },
  })
  expect(first).toMatchObject({ totalItems: 2, itemsCompleted: 1, nextGoalStep: 'early', isCompleted: false })
  expect(other).toMatchObject({ title: 'Newer', totalItems: 0, isCompleted: false })
})

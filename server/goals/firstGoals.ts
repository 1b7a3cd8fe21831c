import { run } from '../ground/database.ts'

/** Day of the plan (0 is today), what to do, how hard it looked, and how hard it was. */
type Step = [day: number, title: string, difficulty: number, actual?: number]

const PEOPLE: Step[] = [
  [-18, 'Write to Sam and ask how the new flat is', 3, 2],
  [-15, 'Say hello to the neighbor from the third floor', 4, 2],
  [-11, 'Stay for ten minutes after choir practice', 6, 5],
  [-6, 'Call my sister instead of texting', 5, 6],
  [-2, 'Have lunch with the others on Thursday', 7, 4],
  [0, 'Ask Priya whether she wants to go for a walk', 5],
  [2, 'Invite two people for dinner', 8],
]
const MOVING: Step[] = [
  [-13, 'Put the running shoes next to the door', 1, 1],
  [-9, 'Walk around the park once', 3, 3],
  [-4, 'Take the stairs all day', 4, 6],
  [1, 'Walk home from work, slowly', 4],
]

/** Some weeks of work on two goals. The coach has set a step too; how hard it looks is for the member to say. */
export function addFirstGoals(memberId: number) {
  addGoal(memberId, 'Move a little every day', MOVING)
  const people = addGoal(memberId, 'Feel closer to others', PEOPLE)
  run`UPDATE goals SET isActive = 1 WHERE id = ${people}`
  const asked = addStep(people, [0, 'Tell one person how your week really was', -1])
  run`UPDATE homework SET auxiliaryId = ${asked} WHERE memberId = ${memberId} AND activityCategory = 'GOALS'`
}

function addGoal(memberId: number, title: string, steps: Step[]) {
  const { id } = run`INSERT INTO goals (memberId, title, color, createdAt)
    VALUES (${memberId}, ${title}, 'green', ${evening(steps[0]![0] - 1)})`
  for (const step of steps) addStep(id, step)
  return id
}

function addStep(goalId: number, [day, title, difficulty, actual]: Step) {
  // Day strings are those of the phone's zone: here, that of this machine.
  const date = new Intl.DateTimeFormat('sv-SE').format(evening(day))
  return run`INSERT INTO goalSteps (goalId, title, day, difficulty, createdAt, actualDifficulty, achievedRecordedAt)
    VALUES (${goalId}, ${title}, ${date}, ${difficulty}, ${Math.min(evening(day - 1), Date.now())}, ${actual},
      ${actual && evening(day)})`.id
}

function evening(day: number) {
  const date = new Date()
  date.setDate(date.getDate() + day)
  return date.setHours(18, 30, 0, 0)
}

import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import { ActivityService } from '../../www/js/clientservices/activities/activityService.ts'
import { Environment } from '../../www/js/clientservices/core/environmentService.ts'
import {
  allSteps,
  type GoalContext,
  type GoalId,
  type SubGoal,
} from '../../www/js/clientservices/goals/goal.ts'
import { GoalsService } from '../../www/js/clientservices/goals/goalsService.ts'
import { retrieveUserContext } from '../../www/js/clientservices/memberSession/retrieveUserContext.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { securely, startApp, switchNetwork } from '../../www/js/testing/runningApp.ts'
import { requestsOf } from '../testing/faults.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'
import { dropLocalIds } from '../testing/withoutLocalIds.ts'

const server = await startTestServer()
afterAll(server.close)
afterEach(() => vi.unstubAllGlobals())

let member: MadeMember
let goals: GoalsService

beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
  goals = service(GoalsService)
})

const kept = async (): Promise<GoalContext> => (await server.contextOf(member.session)).goalContext
const keptSteps = async () => allSteps((await kept()).accountSubGoals)
const steps = () => allSteps(goals.getAccountSubGoals())
const titles = (list: SubGoal[]) => list.map(({ title }) => title)
const stepCalled = (title: string) => steps().find((step) => step.title === title)!
const isSent = () => vi.waitUntil(() => securely.get('offlineGoals') === undefined, 5000)

/** It has taken over what waited in the store. */
async function sendFromOtherTab(goalId: GoalId) {
  const { title, color, localId } = goals.getGoal(goalId)!
  await server.post('/goals/account/addGoal', { title, color, localId }, member.session)
  securely.delete('offlineGoals')
}

async function restart() {
  const { serverURL } = service(Environment)
  await startApp()
  Object.assign(service(Environment), { serverURL })
  goals = service(GoalsService)
}

it('brings a goal and its steps made offline to the server, once and in place, over a restart', async () => {
  await switchNetwork(false)
  const goalId = (await goals.addGoal('Take the train', 'green'))!
  for (const [index, title] of ['Look', 'Wait', 'Ride', 'Sing'].entries())
    expect(await goals.addSubGoal(goalId, title, '2027-03-05', index + 1)).toBe(true)
  await goals.updateSubGoal(stepCalled('Wait').id!, 'Wait longer', 6)
  await goals.achieveSubGoal(stepCalled('Look').id!, 7)
  await goals.archiveSubGoal(stepCalled('Sing').id!)
  goals.setActiveGoal(goalId)
  const { achievedRecordedAt } = stepCalled('Look')

  await restart()
  expect(titles(steps())).toEqual(['Look', 'Wait longer', 'Ride'])
  await server.nextReply('/goals/account/addGoal', member, { lost: 'reply' })
  await server.nextReply('/goals/account/addSubGoal', member, { lost: 'reply' })
  await switchNetwork(true)
  await vi.waitUntil(async () => {
    await retrieveUserContext()
    await switchNetwork(false)
    await switchNetwork(true)
    return securely.get('offlineGoals') === undefined
  }, 10_000)

  expect(await kept()).toMatchObject({
    accountGoals: [{ title: 'Take the train', active: true }],
    accountSubGoals: {
      '2027-03-05': [
        { title: 'Look', difficulty: 1, actualDifficulty: 7, achievedRecordedAt },
        { title: 'Wait longer', difficulty: 6 },
        { title: 'Ride', difficulty: 3 },
      ],
    },
  })
  expect(titles(steps())).toEqual(['Look', 'Wait longer', 'Ride'])
  // A screen that is open since then.
  expect(goals.getGoal(goalId)).toMatchObject({ id: expect.any(Number), title: 'Take the train' })
  await goals.addSubGoal(goalId, 'Sleep', '2027-03-06', 1)
  expect(titles(await keptSteps())).toContain('Sleep')
})

it('shows a change that the server got while an older user context was on its way', async () => {
  const goalId = (await goals.addGoal('Sleep better', 'green'))!
  await goals.addSubGoal(goalId, 'Read', '2027-03-05', 2)
  await server.nextReply('/account/context', member, { delay: 500 })
  const isRefreshed = retrieveUserContext()
  await new Promise((resolve) => setTimeout(resolve, 200))
  await goals.addSubGoal(goalId, 'No screen', '2027-03-05', 4)
  await goals.achieveSubGoal(stepCalled('Read').id!, 3)
  await isRefreshed
  expect(steps()).toMatchObject([{ title: 'Read', actualDifficulty: 3 }, { title: 'No screen' }])
  await retrieveUserContext()
  expect(steps()).toHaveLength(2)
})

it('undoes what the server refuses; a rating can be given again, and the later one counts', async () => {
  const goalId = (await goals.addGoal('Sleep better', 'green'))!
  await goals.addSubGoal(goalId, 'Read', '2027-03-05', 2)
  const { id } = stepCalled('Read')
  const refusal = { status: 400 }
  await server.nextReply('/goals/account/achieveSubGoalWithDifficulty', member, refusal)
  expect(await goals.achieveSubGoal(id!, 9)).toBe(false)
  expect(goals.achievedSubGoal(stepCalled('Read'))).toBe(false)
  expect(await goals.achieveSubGoal(id!, 4)).toBe(true)
  expect(await keptSteps()).toMatchObject([{ actualDifficulty: 4 }])

  await server.nextReply('/goals/account/updateGoal', member, refusal)
  expect(await goals.updateGoal(goalId, 'Sleep', 'green')).toBe(false)
  await server.nextReply('/goals/account/archiveGoal', member, refusal)
  expect(await goals.archiveGoal(goalId)).toBe(false)
  expect(goals.getAccountGoals()).toMatchObject([{ title: 'Sleep better' }])

  await server.nextReply('/goals/account/addGoal', member, refusal)
  expect(await goals.addGoal('Run', 'green', 'my-goal')).toBeUndefined()
  expect(await goals.addGoal('Run', 'green', 'my-goal')).toEqual(expect.any(Number))
  expect(await goals.addGoal('Run', 'green', 'my-goal')).toBe(goals.getGoal('my-goal')!.id)
  expect((await kept()).accountGoals).toHaveLength(2)
})

it('takes the rating of a step that was achieved without one, and keeps its time', async () => {
  await switchNetwork(false)
  const [day, achievedRecordedAt] = ['2027-03-05', 5]
  const step = { id: 1, goalId: 1, title: 'Read', day, difficulty: 2, createdAt: 1, achievedRecordedAt }
  goals.setGoalContext({ accountGoals: [], accountSubGoals: { [day]: [step] } })
  expect(await goals.achieveSubGoal(1, 4)).toBe(true)
  expect(stepCalled('Read')).toMatchObject({ achievedRecordedAt, actualDifficulty: 4 })
})

it.each(['by the phone’s own ids', 'by its numbers alone'])(
  'goes on showing what another tab has sent, whose goals the server knows %s',
  async (known) => {
    if (known === 'by its numbers alone') dropLocalIds()
    await switchNetwork(false)
    const goalId = (await goals.addGoal('Take the train', 'green'))!
    await sendFromOtherTab(goalId)
    const shown = new Set<number>()
    await switchNetwork(true)
    await vi.waitUntil(
      () => {
        shown.add(goals.getAccountGoals().length)
        return typeof goals.getAccountGoals()[0]?.id === 'number'
      },
      { interval: 1 },
    )
    expect([...shown]).toEqual([1])
  },
)

it('adds a step to a goal that another tab has sent meanwhile', async () => {
  await server.nextReply('/goals/account/addGoal', member, { status: 503 })
  const goalId = (await goals.addGoal('Take the train', 'green'))!
  await sendFromOtherTab(goalId)
  expect(await goals.addSubGoal(goalId, 'Look', '2027-03-05', 3)).toBe(true)
  expect(titles(await keptSteps())).toEqual(['Look'])
  expect(titles(steps())).toEqual(['Look'])
})

it('does not send what builds on a step that the server refuses', async () => {
  const goalId = (await goals.addGoal('Sleep better', 'green'))!
  await switchNetwork(false)
  await goals.addSubGoal(goalId, 'Read', '2027-03-05', 2)
  await goals.achieveSubGoal(stepCalled('Read').id!, 3)
  await server.nextReply('/goals/account/addSubGoal', member, { status: 400 })
  await switchNetwork(true)
  await isSent()
  expect(steps()).toEqual([])
  const calls = requestsOf(member.email).map(({ path }) => path)
  expect(calls).toContain('/goals/account/addSubGoal')
  expect(calls).not.toContain('/goals/account/achieveSubGoalWithDifficulty')
})

it('counts a new step as activity, but not the first ones of a goal that was made offline', async () => {
  const record = vi.spyOn(service(ActivityService), 'recordActivity')
  const goalId = (await goals.addGoal('Sleep better', 'green'))!
  await goals.addSubGoal(goalId, 'Read', '2027-03-05', 2)
  expect(record.mock.calls).toEqual([['CREATED_EXPERIMENT']])
  await switchNetwork(false)
  await goals.addSubGoal((await goals.addGoal('Run', 'green'))!, 'Shoes', '2027-03-05', 2)
  await switchNetwork(true)
  await isSent()
  expect(record).toHaveBeenCalledTimes(1)
})

it('turns the words of onboarding into goals, and ties them to the suggested ones', async () => {
  await goals.setOnboardingGoals(['gad', 'hope'])
  const [worry, hope] = goals.getAccountGoals()
  expect([worry!.displayKey, hope!.displayKey]).toEqual(['NUX_GOAL_GAD', 'NUX_GOAL_HOPE'])
  await goals.updateGoal(worry!.id!, 'Worry much less', 'green')
  expect(goals.getGoal(worry!.id!)!.displayKey).toBe('NUX_GOAL_GAD')
  const own = await goals.addGoal('Menos preocupaciones', 'green')
  expect(goals.getGoal(own!)!.displayKey).toBe('Menos preocupaciones')
})

it('lets nobody near the goals of another member, and takes no wrong values', async () => {
  const goalId = (await goals.addGoal('Mine', 'green'))!
  await goals.addSubGoal(goalId, 'My step', '2027-03-05', 2)
  const subGoalId = stepCalled('My step').id
  const plan = { goalId, title: 'x', day: '2027-03-05', difficulty: 2 }
  const attempts: [string, unknown][] = [
    ['updateGoal', { ...plan, color: 'green' }],
    ['archiveGoal', goalId],
    ['addSubGoal', plan],
    ['updateSubGoal', { ...plan, subGoalId }],
    ['archiveSubGoal', subGoalId],
    ['achieveSubGoalWithDifficulty', { subGoalId, actualDifficulty: 3 }],
  ]
  const stranger = await server.newMember()
  for (const [call, body] of attempts)
    expect((await server.post(`/goals/account/${call}`, body, stranger.session)).status, call).toBe(404)
  expect((await server.put(`/goals/account/${goalId}/active`, {}, stranger.session)).status).toBe(404)

  const wrong: [string, unknown][] = [
    ['addGoal', { title: 'x'.repeat(513), color: 'green' }],
    ['addSubGoal', { ...plan, day: 'today' }],
    ['addSubGoal', { ...plan, difficulty: 11 }],
    ['achieveSubGoalWithDifficulty', { subGoalId, actualDifficulty: 0 }],
  ]
  for (const [call, body] of wrong)
    expect((await server.post(`/goals/account/${call}`, body, member.session)).status, call).toBe(400)
  expect(await keptSteps()).toMatchObject([{ title: 'My step', difficulty: 2 }])
})

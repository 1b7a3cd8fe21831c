import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { GoalsService } from '../../clientservices/goals/goalsService.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { forgetMember } from '../../clientservices/memberSession/forgetMember.ts'
import { getNuxGoals } from '../../clientservices/goals/nuxGoals.ts'
import { CompleteModalService } from '../../clientservices/shell/completeModalService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import type { ModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { securely, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { AddGoalPageCtrl } from './addGoalPageCtrl.ts'
import { GoalMotivationCtrl } from './goalMotivationCtrl.ts'
import { NewGoal } from './newGoal.ts'

const server = await startTestServer()
afterAll(server.close)

let member: MadeMember

beforeEach(async () => {
  member = await server.newMember()
  await openApp(server, member)
})

const isStored = (text: string) => vi.waitUntil(() => securely.get('offlineDrafts')?.includes(text))

it('has its first steps again after the end of the app, and queues them with the goal', async () => {
  new NewGoal('Take the train').addStep({ title: 'Look at the timetable', difficulty: 3 })
  await isStored('timetable')
  await startApp()
  expect(new NewGoal('Swim').subGoals).toEqual([])

  // The app ends while the server is asked.
  await switchNetwork(false)
  const goal = new NewGoal('Take the train')
  expect(goal.subGoals).toMatchObject([{ title: 'Look at the timetable' }])
  vi.spyOn(service(OverlayService).loading, 'showForPromise').mockReturnValue(new Promise(() => {}))
  void goal.save()
  await vi.waitUntil(() => securely.get('offlineGoals')?.includes('timetable'))
  await vi.waitUntil(() => !securely.get('offlineDrafts')?.includes('timetable'))
  await startApp()
  const steps = Object.values(service(GoalsService).getAccountSubGoals()).flat()
  expect(steps).toMatchObject([{ title: 'Look at the timetable', difficulty: 3 }])
})

it('is there from its first letter on, and keeps its steps under another name', async () => {
  const write = () => new AddGoalPageCtrl({ name: 'app.goals-add-your-own-goal', params: {}, data: {} })
  write().goal.title = 'Take the tr'
  await isStored('Take the tr')
  await startApp()
  const page = write()
  expect(page.goal.title).toBe('Take the tr')
  new NewGoal('Take the tr').addStep({ title: 'Look at the timetable', difficulty: 3 })
  page.goal.title = 'Take the bus'
  await nextTick()
  new NewGoal(getNuxGoals()[0]!).addStep({ title: 'Something else', difficulty: 1 })
  expect(write().goal.title).toBe('Take the bus')
  expect(new NewGoal('Take the bus').subGoals).toMatchObject([{ title: 'Look at the timetable' }])
})

it('is kept when the server refuses it, and forgotten once it is saved', async () => {
  vi.spyOn(service(CompleteModalService), 'open').mockResolvedValue()
  const goal = new NewGoal('Take the train')
  goal.addStep({ title: 'Look at the timetable', difficulty: 3 })
  await server.nextReply('/goals/account/addGoal', member, { status: 400 })
  expect(await goal.save()).toBe(false)
  expect(new NewGoal('Take the train').subGoals).toHaveLength(1)
  expect(await goal.save()).toBe(true)
  expect(new NewGoal('Take the train').subGoals).toEqual([])
})

it('stays with its member when the session ends while it is saved', async () => {
  const goal = new NewGoal('Take the train')
  goal.addStep({ title: 'Look at the timetable', difficulty: 3 })
  const saving = goal.save()
  await forgetMember('all but unsent')
  expect(await saving).toBe(false)
  expect(service(Drafts).get('newGoal')).toBeUndefined()
})

it('posts a motivation once, though its window was closed after a lost reply', async () => {
  vi.spyOn(service(OverlayService), 'showAlert').mockResolvedValue()
  const open = () => new GoalMotivationCtrl({ close() {} } as ModalInstance)
  const first = open()
  first.text = 'For my daughter'
  await nextTick()
  await server.nextReply('/groups/post', member, { lost: 'reply' })
  await server.nextReply('/groups/posts/newer', member, { lost: 'reply' })
  await first.setGoalMotivation()
  expect(first.posted).toBe(false)

  const second = open()
  expect(second.text).toBe('For my daughter')
  await second.setGoalMotivation()
  expect(second.posted).toBe(true)
  const { personalGroupId } = service(AccountService).getAccountUser().user!
  const { body } = await server.get(`/groups/posts?groupId=${personalGroupId}`, member.session)
  expect(body.groupPostsContext.groupPosts).toMatchObject([{ title: 'For my daughter' }])
  expect(open().text).toBe('')
})

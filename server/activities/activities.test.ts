import { afterAll, expect, it, vi } from 'vitest'
import { PreferencesService } from '../../www/js/clientservices/account/preferencesService.ts'
import { ActivityCatalogue } from '../../www/js/clientservices/activities/activityCatalogue.ts'
import { ActivityService } from '../../www/js/clientservices/activities/activityService.ts'
import type { HomeworkRequest } from '../../www/js/clientservices/activities/homeworkRequest.ts'
import { HomeworkService } from '../../www/js/clientservices/activities/homeworkService.ts'
import { SkillsService } from '../../www/js/clientservices/activities/skillsService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { switchNetwork } from '../../www/js/testing/runningApp.ts'
import { run } from '../ground/database.ts'
import { requestsOf } from '../testing/faults.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'
import { addHomework } from './homework.ts'

const server = await startTestServer()
afterAll(server.close)

it('gets what was done on- and offline once and in order; levels, streak and tools follow', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const activities = service(ActivityService)
  const catalogue = service(ActivityCatalogue)
  const isSent = () => vi.waitUntil(() => activities.offlineActivities.length === 0, 5000)

  activities.recordActivity('COMPLETED_JOURNAL')
  await isSent()
  await server.nextReply('/account/activity/v2', member, { lost: 'reply' })
  activities.recordActivity('COMPLETED_RETHINK')
  await switchNetwork(false)
  activities.recordActivity({ ...catalogue.activities.collection!, metadata: viewed })
  activities.recordActivity('COMPLETED_RETHINK')
  expect(activities.getActivities('COMPLETED_RETHINK')).toHaveLength(2)
  await server.nextReply('/account/offline', member, { lost: 'reply' })
  await switchNetwork(true)
  await switchNetwork(false)
  await switchNetwork(true)
  await isSent()

  const { activityHistory } = await activities.getActivityHistory()
  const done = Object.values(activityHistory).flat()
  expect(done.sort((one, other) => Number(one.uniqueId) - Number(other.uniqueId))).toMatchObject([
    { activityName: 'COMPLETED_JOURNAL' },
    { activityName: 'COMPLETED_RETHINK' },
    { activityName: 'COLLECTION_VIEWED', title: 'Sleep well' },
    { activityName: 'COMPLETED_RETHINK' },
  ])
  await vi.waitUntil(() => service(SkillsService).getSkillLevel('thoughts') === 1, 5000)
  expect(service(PreferencesService).userPreferences).toMatchObject({
    engagement_streak_count: '1',
    tools: 'thoughts,collection',
    completed_activities: '9,4,81',
  })
})

it('counts an activity for its own time, though an earlier one has held it up', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const activities = service(ActivityService)
  await server.nextReply('/account/activity/v2', member, { delay: 300 })
  activities.recordActivity('COMPLETED_JOURNAL')
  const now = Date.now()
  const clock = vi.spyOn(Date, 'now').mockReturnValue(now - 60_000)
  vi.spyOn(Date.prototype, 'toISOString').mockReturnValueOnce(new Date(now - 60_000).toJSON())
  activities.recordActivity('COMPLETED_RETHINK')
  clock.mockRestore()
  await vi.waitUntil(() => activities.offlineActivities.length === 0, 5000)
  const { activityContext } = await server.contextOf(member.session)
  const [held] = activityContext.dailyActivities.COMPLETED_RETHINK
  expect(Date.parse(held.recordedAt)).toBe(now - 60_000)
})

const viewed = { type: 'collection' as const, collection: 3, item: '', title: 'Sleep well', itemType: '' }

it('finishes the homework that asks for what was done, and nobody else’s', async () => {
  const [member, other] = [await server.newMember(), await server.newMember()]
  const ask = (activityCategory: string, activityId?: number) =>
    run`INSERT INTO homework (memberId, requesterId, activityCategory, activityId, requestDate)
      VALUES (${member.id}, 1, ${activityCategory}, ${activityId}, 5)`.id
  const asked = [ask('THOUGHTS', 4), ask('THOUGHTS', 9), ask('THOUGHTS'), ask('JOURNEY')]
  const finished = async () =>
    (await server.get('/account/homework', member.session)).body
      .filter((request: HomeworkRequest) => request.finishedAt)
      .map((request: HomeworkRequest) => asked.indexOf(request.id))
      .sort()

  await server.post('/account/activity/v2', { activityName: 'COMPLETED_RETHINK' }, member.session)
  expect(await finished()).toEqual([0, 2])
  const complete = `/account/complete-module/${asked[3]}`
  expect((await server.put(complete, { name: 'Noticing' }, other.session)).status).toBe(404)
  await server.put(complete, { name: 'Noticing' }, member.session)
  expect(await finished()).toEqual([0, 2, 3])
  expect((await server.get('/activity/history', member.session)).body.activityHistory).toMatchObject({
    COMPLETED_MODULE: [{ title: 'Noticing' }],
  })
})

it('marks homework as opened and, only once, as finished, though the replies get lost', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const homework = service(HomeworkService)
  const id = addHomework(member.id, { activityCategory: 'COLLECTION', activityId: 3 })
  for (const path of ['/account/openHomework', '/account/complete-collection/'])
    await server.nextReply(path, member, { lost: 'reply' })
  await homework.markAsOpened(id)
  await homework.completeCollectionHomework(id, 'Sleep well')
  const [asked] = await homework.getUserHomework()
  expect(asked).toMatchObject({ openedAt: expect.any(Number), finishedAt: expect.any(Number) })

  const day = addHomework(member.id, { activityCategory: 'JOURNEY', auxiliaryId: 503 })
  await server.nextReply('/account/complete-module/', member, { lost: 'reply' })
  const complete = () => homework.completeJourneyModuleHomework(day, 'Noticing')
  await Promise.all([complete(), complete()])
  const completed = requestsOf(member.email).filter(({ path }) => path.includes('/complete-'))
  expect(completed.map(({ path }) => path.split('/').at(-1))).toEqual([`${id}`, `${day}`])
})

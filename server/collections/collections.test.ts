/*
 * Tries the app's own services against a test server: the library of collections, the history of
 * what was done in them, homework that points to them, and the files that are open to all. Each
 * test that needs a member makes a new one, so no history or homework carries over, while the
 * server is shared by the whole file.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { ActivityService } from '../../www/js/clientservices/activities/activityService.ts'
import { CollectionItemService } from '../../www/js/clientservices/activities/collectionItemService.ts'
import { HomeworkService } from '../../www/js/clientservices/activities/homeworkService.ts'
import { CollectionsService } from '../../www/js/clientservices/collections/collectionsService.ts'
import { RouterService } from '../../www/js/clientservices/shell/routerService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

it('hands out the library page by page, and opens what it has', async () => {
  await openApp(server, await server.newMember())
  const collections = service(CollectionsService)
  const categories = await collections.getCategoriesCollections()
  expect(categories.map(({ name }) => name)).toEqual([
    'Better nights',
    'A lighter head',
    'People',
    'Every day',
  ])
  expect(await collections.getCollectionContent(1)).toHaveLength(6)
  // The repeated 7 comes back once, and the result is in the order 3, 7 and not as asked.
  expect((await collections.searchCollections([7, 3, 7])).map(({ id }) => id)).toEqual([3, 7])

  await collections.goToCollection({ id: '2' })
  expect(service(RouterService).current).toMatchObject({ name: 'app.collection', params: { id: '2' } })
  // An unknown id is refused with the server's 404, which reaches the caller as a rejection.
  await expect(collections.goToCollection({ id: 99 })).rejects.toMatchObject({ status: 404 })
})

it('reads pages, categories and sections in which nothing is, though their lists are left out', async () => {
  await openApp(server, await server.newMember())
  // Held before the stub takes its place, because the stub hands other requests on. Calling the
  // global one from there would call the stub again.
  const send = globalThis.fetch
  const pages = { '/collectioncategories': [{ name: 'New' }], '/collections/1/content': [{ id: 1 }] }
  vi.stubGlobal('fetch', async (address: string, request?: RequestInit) => {
    const found = Object.entries(pages).find(([path]) => address.includes(path))
    if (!found) return send(address, request)
    // Two pages are announced but only page 0 has content: spreading `false` adds no property, so
    // page 1 lacks the list altogether. The entries lack their inner lists too, and each is
    // expected to come out with an empty one.
    return Response.json({ totalPages: 2, ...(address.includes('page=0') && { content: found[1] }) })
  })
  const collections = service(CollectionsService)
  expect(await collections.getCategoriesCollections()).toEqual([{ name: 'New', collections: [] }])
  expect(await collections.getCollectionContent(1)).toEqual([{ id: 1, items: [] }])
  // The stub is global and would otherwise answer in the tests that follow.
  vi.unstubAllGlobals()
})

it('records what a tool has done for a collection once', async () => {
  await openApp(server, await server.newMember())
  const items = service(CollectionItemService)
  const item = { collectionId: 3, itemId: 30203, title: '', type: 'THOUGHT' as const }
  // Replaced by the next line before it is completed, so it must leave no trace in the history.
  items.setExternalCollectionActivity({ ...item, itemId: 1 })
  items.setExternalCollectionActivity(item)
  items.updateExternalCollectionActivityTitle('COMPLETED_RETHINK')
  items.completeExternalCollectionActivity()
  // The second completion finds nothing left to record, which is why the history below has one
  // entry in all.
  items.completeExternalCollectionActivity()
  // The history is asked for only after the list of waiting activities has run empty.
  await vi.waitUntil(() => service(ActivityService).offlineActivities.length === 0)
  const { activityHistory } = await service(ActivityService).getActivityHistory()
  expect(activityHistory).toMatchObject({ COLLECTION_THOUGHT_COMPLETED: [{ title: 'COMPLETED_RETHINK' }] })
  expect(Object.values(activityHistory).flat()).toHaveLength(1)
})

it('names homework after its collection, its journey or its activity, and marks it when it is done', async () => {
  // Pairs of a target that exists and one that does not: collections 3 and 99, then journey days
  // 503 and 9. The last two cover an activity of another kind and a category without any activity,
  // whose display key is undefined.
  const requests = [
    { id: 1, activityCategory: 'COLLECTION', activityId: 3 },
    { id: 2, activityCategory: 'COLLECTION', activityId: 99, finishedAt: 5 },
    { id: 3, activityCategory: 'JOURNEY', auxiliaryId: 503, requestDate: 7 },
    { id: 4, activityCategory: 'JOURNEY', auxiliaryId: 9, requestDate: 7 },
    { id: 5, activityCategory: 'THOUGHTS', activityId: 4 },
    { id: 6, activityCategory: 'HABITS' },
  ]
  // The requests carry only the fields that matter here, so the cast gets them past the full type.
  const connectionContext = { homeworkRequests: requests as never }
  await openApp(server, await server.newMember({ context: { connectionContext } }))
  const homework = service(HomeworkService)
  await vi.waitUntil(() => homework.getHomeworkRequests().length > 0)
  expect(homework.getHomeworkRequests().map(({ activity }) => activity?.displayKey)).toEqual([
    ...['Untangle your thoughts', 'COLLECTION_NOT_FOUND', 'Calm for a busy mind - Noticing'],
    ...['JOURNEY_NOT_FOUND', 'COMPLETE_A_REFRAME_THOUGHT_ENTRY', undefined],
  ])
  // The category comes from the request alone, so it is there even when the collection or journey
  // is not found.
  expect(homework.getHomeworkRequests().map((request) => homework.getCategoryName(request))).toEqual([
    ...['COLLECTION', 'COLLECTION', 'JOURNEY_MODULE', 'JOURNEY_MODULE', 'THOUGHT_ENTRY', 'HEALTH_HABIT'],
  ])
  // Requests 3 and 4 have the same date. As long as 4, whose journey is unknown, is open, there is
  // no newest one; once it is completed, 3 is found, with day 503 of path 5.
  expect(homework.getNewestJourneyHomework()).toBeUndefined()
  homework.getHomeworkRequestsById(4)!.completedAt = new Date()
  expect(homework.getNewestJourneyHomework()).toMatchObject({ path: { id: 5 }, day: { id: 503 } })
})

it('plays its recordings and opens its pages without a session, in the language that the address names', async () => {
  // A plain fetch that carries no member, unlike the app's services above.
  const open = (path: string) => fetch(`${server.address}/app/collections/${path}`)
  expect(await (await open('pages/ten-questions?language=fr')).text()).toContain('Dix questions')
  expect((await open('media/put-the-day-down.mp3')).headers.get('Content-Type')).toBe('audio/mpeg')
  // A name that is not among the recordings gets 404 even though the route matches.
  expect((await open('media/speak.mp3')).status).toBe(404)
})

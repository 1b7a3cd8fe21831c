/*
 * Runs the app's collection screen against a test server and checks what it keeps when it is left.
 * A collection that loaded in full comes back at once, one that loaded in part does not, and one
 * opened as homework leaves nothing behind. The steps share one member and one cache, so their
 * order matters.
 */
import { afterAll, expect, it, vi } from 'vitest'
import { CollectionItemService } from '../../www/js/clientservices/activities/collectionItemService.ts'
import { CollectionsService } from '../../www/js/clientservices/collections/collectionsService.ts'
import { CollectionCtrl } from '../../www/js/controllers/collections/collectionCtrl.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { openApp } from '../testing/openApp.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

async function openCollection(params: Record<string, unknown>) {
  const opened = new CollectionCtrl({ name: 'app.collection', params, data: {} })
  // The constructor starts loading and returns before it is done.
  await vi.waitUntil(() => !opened.isLoading)
  return opened
}

it('is found as it was left on the way back, with what an item has begun; one that came in part loads again', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  const collections = service(CollectionsService)
  // The collection itself still loads and only its content fails, so the screen has a name but is
  // not kept.
  await server.nextReply('/v1/collections/10/content', member, { status: 500 })
  const partly = await openCollection({ id: '10' })
  expect(partly.collection).toMatchObject({ name: 'After a hard day' })
  partly.beforeLeave()
  expect(collections.cachedCollections).toEqual([])

  const whole = await openCollection({ id: '10' })
  const begun = { itemId: 1, title: '', type: 'MOOD', isExternal: true } as const
  whole.handleInteraction(begun)
  whole.scrollPosition = 300
  whole.beforeLeave()
  // Built without the wait in openCollection: it must be complete at once, with the scroll
  // position of 300.
  const restored = new CollectionCtrl({ name: 'app.collection', params: { id: '10' }, data: {} })
  expect(restored).toMatchObject({ isLoading: false, scrollPosition: 300 })
  expect(restored.collection?.sections).toHaveLength(5)
  expect(service(CollectionItemService).isExternalCollectionActivitySet()).toBe(true)

  const homework = await openCollection({ id: '3', homeworkId: 5 })
  expect(homework.collection?.relatedCollections).toBeUndefined()
  // Opening another collection clears the activity that was begun in the first.
  expect(service(CollectionItemService).isExternalCollectionActivitySet()).toBe(false)
  // Going back comes before leaving here, and the cache ends up empty.
  homework.goBack()
  homework.beforeLeave()
  expect(collections.cachedCollections).toEqual([])
})

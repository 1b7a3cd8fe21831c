/*
 * Asks the server for a member's feed at chosen times and checks what changes with the day, the
 * hour, the mood and the exercises done. Setting the system time moves the date for the server
 * too, as it runs in the same process.
 */
import { afterAll, expect, it, vi } from 'vitest'
import type { FeedContext } from '../../www/js/clientservices/home/feed.ts'
// Above the catalogue: alone, that would load the parts of the server in an order that they do not stand.
import { startTestServer } from '../testing/testServer.ts'
import { catalogue } from '../relax/catalogue.ts'

const server = await startTestServer()
afterAll(async () => {
  vi.useRealTimers()
  await server.close()
})

it('has other cards every day, and a file behind each of their pictures and films', async () => {
  const { session } = await server.newMember()
  const today = Date.now()
  const days = new Set<string>()
  const addresses = new Set<string>()
  // Two weeks take in both even and odd days, two rounds of the seven quotes and a change of
  // playlist.
  for (let day = 0; day < 14; day++) {
    vi.setSystemTime(today + day * 24 * 60 * 60 * 1000)
    const { feedItems = [] } = (await server.get('/feed/', session)).body as FeedContext
    days.add(JSON.stringify(feedItems))
    for (const { params = {} } of feedItems) {
      if (params.imageUrl) addresses.add(params.imageUrl)
      if (params.type === 'video') addresses.add(params.url!)
    }
  }
  expect(days.size).toBe(14)
  for (const address of addresses) {
    // Puts the test server in front of the path: everything up to the last /app is replaced.
    const reply = await fetch(address.replace(/^.*\/app/, `${server.address}/app`))
    // The address is compared along with the status, so that a failure names the missing file.
    expect([address, reply.status]).toEqual([address, 200])
  }
})

it('recommends sleep at night, and what helps with a low mood', async () => {
  const at = (hour: number) => vi.setSystemTime(new Date(2027, 2, 6, hour))
  // The member joins at 1, so that the hours asked about, 2 and 15, come afterwards.
  at(1)
  const { session } = await server.newMember()
  const recommended = async (hour: number) => {
    at(hour)
    const { feedItems = [] } = (await server.get('/feed/', session)).body as FeedContext
    return feedItems.flatMap(({ recommendations = [] }) => recommendations.map(({ title }) => title))
  }
  expect(await recommended(2)).toEqual(['Falling asleep', 'A walk through your body'])
  const before = await recommended(15)
  // Without a time of its own the rating counts as made now, which is still 15:00 on the set
  // clock. The feed is then asked for at the same hour, so the rating makes the difference.
  await server.post('/habits/multiRecord', [{ habitValueId: 106 }], session)
  const after = await recommended(15)
  expect(['A kind word for yourself', 'Slow breaths', 'Five senses']).toContain(after[0])
  expect(before).not.toEqual(after)
})

it('recommends nothing that the member has just done', async () => {
  const { session } = await server.newMember()
  const recommended = async () => {
    const { feedItems = [] } = (await server.get('/feed/', session)).body as FeedContext
    return feedItems.flatMap(({ recommendations = [] }) => recommendations.map(({ id }) => id))
  }
  const [first, second] = await recommended()
  const { activity } = catalogue.find(({ activityId }) => activityId === first)!.activity!
  await server.post('/account/activity/v2', { activityName: activity }, session)
  // The second one moves up and another exercise fills its place, so there are still two.
  expect(await recommended()).toEqual([second, expect.any(Number)])
})

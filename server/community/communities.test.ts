/*
 * Checks the public communities through the server's own routes, as a newly made member meets
 * them. The server, the session and the list of groups are made once and shared by the tests. The
 * last test lets time pass and so adds to the shared data, which a test placed after it would find
 * changed.
 */
import { afterAll, expect, it } from 'vitest'
import {
  communityKey,
  type Group,
  type GroupPostsReply,
} from '../../www/js/clientservices/community/groups.ts'
import texts from '../../www/i18n/en.json' with { type: 'json' }
import { letTimePass } from '../cast/clock.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)
const { session } = await server.newMember()
const { publicGroups } = (await server.get('/groups/public', session)).body as { publicGroups: Group[] }

async function postsOf(groupId: number) {
  const { body } = await server.get(`/groups/posts?groupId=${groupId}&limit=100`, session)
  return (body as GroupPostsReply).groupPostsContext
}

it('has communities with a picture, and with names that the app can say in each language', async () => {
  // These ids have to be among them. Others, such as 7, 9 and 11, do no harm.
  expect(publicGroups.map(({ id }) => id)).toEqual(expect.arrayContaining([2, 3, 4, 6, 18]))
  for (const { name, description, imageUrl } of publicGroups) {
    expect(texts).toMatchObject({
      [communityKey(name)]: name,
      [communityKey(`${name}_DESCRIPTION`)]: description,
    })
    // Everything up to the last /app in the address gives way to the test server's own. The name
    // stands beside the status, so that a failure says whose picture it was.
    const picture = await fetch(imageUrl!.replace(/^.*\/app/, `${server.address}/app`))
    expect([name, picture.status]).toEqual([name, 200])
  }
})

it('has months of posts by people whom everybody knows, with steps to copy among the small steps', async () => {
  for (const { id } of publicGroups) {
    const { groupPosts, groupPostData } = await postsOf(id)
    expect(groupPosts.length).toBeGreaterThan(10)
    const times = groupPosts.map(({ createdAt }) => createdAt)
    // Newest first. `toSorted` works on a copy, whereas `sort` would order `times` itself and the
    // comparison would hold whatever came.
    expect(times).toEqual(times.toSorted((one, other) => other - one))
    expect(times[0]).toBeLessThan(Date.now())
    expect(groupPosts.every(({ creatorNickname, ups }) => creatorNickname && ups > 0)).toBe(true)
    // In group 3 each post carries one entry named 'data', the step to copy. Elsewhere there is
    // none.
    expect(groupPostData.filter(({ name }) => name === 'data')).toHaveLength(id === 3 ? groupPosts.length : 0)
  }
})

it('goes on being written in while somebody reads', async () => {
  const count = async () => {
    const all = await Promise.all(publicGroups.map(({ id }) => postsOf(id)))
    const posts = all.flatMap(({ groupPosts }) => groupPosts)
    const sum = (of: 'ups' | 'comments') => posts.reduce((total, post) => total + post[of], 0)
    return [posts.length, sum('ups'), sum('comments')]
  }
  const before = await count()
  // With the intervals of 110, 70 and 25 in `communities.ts`, 600 leaves room for 5 turns of
  // posting, 8 of replying and 24 of liking.
  letTimePass(600)
  const after = await count()
  // Each figure is compared by itself, so that many likes cannot make up for missing posts.
  expect(after.map((figure, index) => figure > before[index]!)).toEqual([true, true, true])
})

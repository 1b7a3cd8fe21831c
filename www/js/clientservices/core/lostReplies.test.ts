import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { dropLocalIds } from '../../../../server/testing/withoutLocalIds.ts'
import { service } from '../../foundation/reactive.ts'
import { PostsService } from '../community/postsService.ts'

const server = await startTestServer()
afterAll(server.close)
afterEach(() => vi.unstubAllGlobals())

let member: MadeMember
let groupId: number
beforeEach(async () => {
  member = await server.newMember({ chatGroup: 'Early birds' })
  groupId = member.chatIds[0]!
  await openApp(server, member)
})

it.for([1, 2])('knows a deletion again of which %i replies got lost, and no other', async (times) => {
  const posts = service(PostsService)
  const { id } = await posts.createGroupPost(groupId, 'Good morning')
  await server.nextReply('/groups/post/archive', member, { lost: 'reply', times })
  if (times > 1) await expect(posts.archivePost(id)).rejects.toMatchObject({ status: undefined })
  await posts.archivePost(id)
  // Gone before anything was tried.
  await expect(posts.archivePost(id)).rejects.toMatchObject({ status: 404 })
})

it('posts once what it has sent twice, also where the server knows no ids of the phone', async () => {
  dropLocalIds()
  const posts = service(PostsService)
  const say = (title: string, localId?: string) => posts.createGroupPost(groupId, title, [], { localId })
  await say('Good morning')
  for (const lost of ['reply', 'request'] as const) {
    await server.nextReply('/groups/post', member, { lost })
    // The same words once more are another message.
    await say('Good morning')
  }
  await server.nextReply('/groups/post', member, { lost: 'reply' })
  await server.nextReply('/groups/posts', member, { status: 503, times: 1 })
  await expect(say('Who is awake?', 'one')).rejects.toMatchObject({ status: 503 })
  await say('Who is awake?', 'one')

  const { groupPostsContext } = await posts.findGroupPosts({ id: groupId }, 'date', 25, 0)
  const titles = groupPostsContext.groupPosts.map(({ title }) => title)
  expect(titles).toEqual(['Who is awake?', ...Array(3).fill('Good morning')])
})

import { afterAll, afterEach, beforeEach, expect, it, vi } from 'vitest'
import type { MadeMember } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { dropLocalIds } from '../../../../server/testing/withoutLocalIds.ts'
import { service } from '../../foundation/reactive.ts'
import { PostsService } from '../community/postsService.ts'
import { forgetMember } from '../memberSession/forgetMember.ts'
import { retrieveUserContext } from '../memberSession/retrieveUserContext.ts'
import { Drafts } from './drafts.ts'
import { TokenService } from './tokenService.ts'

const server = await startTestServer()
afterAll(server.close)
afterEach(async () => {
  vi.unstubAllGlobals()
  // Or it would be written to the next phone.
  await service(Drafts).store()
})

let member: MadeMember
let groupId: number
beforeEach(async () => {
  member = await server.newMember({ chatGroup: 'Early birds' })
  groupId = member.chatIds[0]!
  await openApp(server, member)
})

it.for([1, 2])('knows a report again of which %i replies got lost, and no other', async (times) => {
  const posts = service(PostsService)
  const { id } = await posts.createGroupPost(groupId, 'Good morning')
  const report = () => posts.reportPost(id, 'Too early', false)
  await server.nextReply('/groups/post/report', member, { lost: 'reply', times })
  if (times > 1) await expect(report()).rejects.toMatchObject({ status: undefined })
  await report()
  // Hidden before anything was tried.
  await expect(report()).rejects.toMatchObject({ status: 404 })
})

const titles = async () => {
  const { groupPostsContext } = await service(PostsService).findGroupPosts({ id: groupId }, 'date', 25, 0)
  return groupPostsContext.groupPosts.map(({ title }) => title)
}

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
  await server.nextReply('/groups/posts/newer', member, { status: 503 })
  await expect(say('Who is awake?', 'one')).rejects.toMatchObject({ status: 503 })
  await say('Who is awake?', 'one')

  expect((await titles()).slice(0, 4)).toEqual(['Who is awake?', ...Array(3).fill('Good morning')])
})

it('still knows what has arrived when the session has expired and others have gone on talking', async () => {
  dropLocalIds()
  const say = (title: string, localId: string) =>
    service(PostsService).createGroupPost(groupId, title, [], { localId })
  await say('Sleep well', 'one')
  await server.nextReply('/groups/post', member, { lost: 'reply' })
  await server.nextReply('/groups/posts/newer', member, { lost: 'request' })
  await expect(say('I am off', 'two')).rejects.toMatchObject({ status: undefined })

  await forgetMember('all but unsent')
  service(TokenService).update(member.session)
  await retrieveUserContext()
  const other = await server.newMember({ chatGroup: 'Early birds' })
  for (let count = 0; count < 22; count++)
    await server.post('/groups/post', { groupId, title: 'Bye' }, other.session)
  await say('I am off', 'two')
  await server.nextReply('/groups/post', member, { lost: 'request' })
  await say('Sleep well', 'three')
  expect(await titles()).toEqual(['Sleep well', ...Array(22).fill('Bye'), 'I am off', 'Sleep well'])
})

it('posts once what is sent again while it is on its way, but loses no picture', async () => {
  dropLocalIds()
  const posts = service(PostsService)
  const say = (...names: string[]) => {
    const postData = names.map((name) => ({ name, value: '1' }))
    return posts.createGroupPost(groupId, 'Look', postData, { localId: 'one' })
  }
  await Promise.all([say(), say(), say('type')])
  expect((await titles()).filter((title) => title === 'Look')).toHaveLength(2)
})

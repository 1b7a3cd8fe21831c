import { afterAll, expect, it } from 'vitest'
import type { SocialNotification } from '../../www/js/clientservices/community/groups.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

it('tells a member what others did with their words, and what is new of it', async () => {
  const chatGroup = 'Early birds'
  const [ann, ben, cleo] = [
    await server.newMember({ nickname: 'Ann', chatGroup }),
    await server.newMember({ nickname: 'Ben', chatGroup }),
    await server.newMember({ nickname: 'Cleo' }),
  ]
  const feed = async (): Promise<SocialNotification[]> =>
    (await server.get('/account/notificationContext', ann.session)).body.notificationContext.notifications
  const { publicGroups } = (await server.get('/groups/public', ann.session)).body
  const groupId = publicGroups[0].id
  const post = (await server.post('/groups/post', { groupId, title: 'A good day' }, ann.session)).body
  expect(await feed()).toEqual([])

  for (const { session } of [ben, cleo])
    await server.post('/groups/post/voteUp', { postId: post.id, groupId }, session)
  await server.post('/groups/post/comment', { postId: post.id, groupId, title: 'Tell us more' }, ben.session)
  const message = { groupId: ann.chatIds[0], title: 'Good morning, @Ann' }
  await server.post('/groups/post', message, ben.session)
  const byType = Object.fromEntries((await feed()).map((each) => [each.type, each]))
  expect(byType).toMatchObject({
    POST_LIKE: { total: 2, postId: post.id, text: 'A good day', read: false },
    COMMENT: { total: 1, postId: post.id, groupId, text: 'Tell us more' },
    REPLY: { total: 1, groupId: ann.chatIds[0], text: message.title },
  })

  await server.post('/groups/clearNotificationFeed', {}, ann.session)
  expect((await feed()).map(({ read }) => read)).toEqual([true, true, true])
  await server.post(`/groups/mute/users/${ben.id}`, undefined, ann.session)
  expect(await feed()).toMatchObject([{ type: 'POST_LIKE', total: 1 }])
})

it('no longer tells a member of what they have reported', async () => {
  const [ann, ben] = [
    await server.newMember({ nickname: 'Ann1' }),
    await server.newMember({ nickname: 'Ben1' }),
  ]
  const { publicGroups } = (await server.get('/groups/public', ann.session)).body
  const groupId = publicGroups[0].id
  const add = async (path: string, body: object, { session } = ben): Promise<number> =>
    (await server.post(path, { groupId, ...body }, session)).body.id
  const told = async () =>
    (await server.contextOf(ann.session)).notificationContext.notifications.map(
      ({ text }: SocialNotification) => text,
    )
  const report = (path: string, body: object) =>
    server.post(path, { reason: 'Cruel', refer: false, ...body }, ann.session)

  const own = await add('/groups/post', { title: 'A good day' }, ann)
  const his = await add('/groups/post', { title: 'A bad day' })
  const comment = await add('/groups/post/comment', { postId: own, title: 'Who cares' })
  await add('/groups/post/comment', { postId: his, title: 'Blame @Ann1' })
  expect((await told()).sort()).toEqual(['Blame @Ann1', 'Who cares'])
  await report('/groups/post/comment/report', { postCommentId: comment })
  expect(await told()).toEqual(['Blame @Ann1'])
  await report('/groups/post/report', { postId: his })
  expect(await told()).toEqual([])
})

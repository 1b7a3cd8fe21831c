import { afterAll, expect, it, vi } from 'vitest'
import WebSocket from 'ws'
import { letTimePass } from '../cast/clock.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

const chatGroup = 'Early birds'
const nickname = 'Ann'

it('lets only those into a chat who belong to it', async () => {
  const [owner, member] = [
    await server.newMember({ chatGroup }),
    await server.newMember({ chatGroup, nickname }),
  ]
  const stranger = await server.newMember()
  const groupId = owner.chatIds[0]!
  const post = (session: string, more: object = {}) =>
    server.post('/groups/post', { groupId, title: 'Good morning', ...more }, session)

  expect((await post(stranger.session)).status).toBe(404)
  expect((await server.get(`/groups/posts?groupId=${groupId}`, stranger.session)).status).toBe(404)
  const first = await post(member.session, { localId: 'a' })
  expect(first.body).toMatchObject({ title: 'Good morning', creatorNickname: nickname, localId: 'a' })
  expect((await post(member.session, { localId: 'a' })).body.id).toBe(first.body.id)
  expect((await post(owner.session, { postId: first.body.id })).status).toBe(403)

  const seen = async (session: string) =>
    (await server.get(`/groups/posts?groupId=${groupId}`, session)).body.groupPostsContext.groupPosts
  expect(await seen(owner.session)).toHaveLength(1)
  expect((await seen(owner.session))[0]).not.toHaveProperty('localId')
  await server.post('/groups/post/report', { postId: first.body.id, reason: 'Too early' }, owner.session)
  expect([await seen(owner.session), await seen(member.session)]).toMatchObject([[], [{ id: first.body.id }]])
})

it('offers curated groups, and lets a member in by their code', async () => {
  const { session } = await server.newMember()
  const [group] = (await server.get('/groups/curated', session)).body
  expect(group).toMatchObject({ groupType: 'GROUP', curated: true })
  expect((await server.get(`/groups/${group.id}`, session)).status).toBe(404)
  await server.post('/groups/joinGroup', { groupCode: group.code }, session)
  expect((await server.get(`/groups/${group.id}`, session)).body.name).toBe(group.name)
})

it('counts what a member has not seen, and lets the coach type before she answers', async () => {
  const member = await server.newMember({ messagesFromCoach: 0 })
  const groupId = member.chatIds[0]!
  const socket = new WebSocket(
    `${server.address.replace('http', 'ws')}/app/chat/group/${groupId}?token=${member.session}`,
  )
  const frames: { usersTyping?: number; groupPosts?: { title: string }[] }[] = []
  socket.on('message', (text: Buffer) => frames.push(JSON.parse(String(text))))
  await new Promise((resolve) => socket.on('open', resolve))

  await server.post('/groups/post', { groupId, title: 'I could not sleep' }, member.session)
  letTimePass(20)
  await vi.waitUntil(() => frames.length === 4)
  expect(frames.map(({ usersTyping, groupPosts }) => usersTyping ?? groupPosts?.length)).toEqual([1, 1, 0, 1])
  socket.close()

  const news = async () =>
    (await server.contextOf(member.session)).userNotification.groupNotifications as object
  expect(await news()).toEqual({ [groupId]: { groupId, actions: 1 } })
  await server.post('/groups/group/clearNotification', { groupId }, member.session)
  expect(await news()).toEqual({})
})

import { afterAll, expect, it, vi } from 'vitest'
import type { GroupChatContext } from '../../www/js/clientservices/community/groups.ts'
import { lastPushTo } from '../account/pushes.ts'
import { castId } from '../cast/cast.ts'
import { letTimePass } from '../cast/clock.ts'
import { run } from '../ground/database.ts'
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

it('keeps the words of a hidden person out of a chat group, and tells nobody that there are some', async () => {
  const [ann, ben] = [
    await server.newMember({ chatGroup, nickname }),
    await server.newMember({ chatGroup, nickname: 'Ben' }),
  ]
  const groupId = ann.chatIds[0]!
  const [hers, his] = [
    await server.openSocket<GroupChatContext>(`/chat/group/${groupId}`, ann.session),
    await server.openSocket<GroupChatContext>(`/chat/group/${groupId}`, ben.session),
  ]
  await server.post(`/groups/mute/users/${ben.id}`, undefined, ann.session)
  his.socket.send('typing')
  await server.post('/groups/post', { groupId, title: 'You again' }, ben.session)
  await vi.waitUntil(() => his.frames.some(({ groupPosts }) => groupPosts))
  await vi.waitUntil(() => hers.frames.length === 2)
  expect(hers.frames).toEqual([{ usersTyping: 0 }, { usersTyping: 0 }])
  const { userNotification } = await server.contextOf(ann.session)
  expect(userNotification.groupNotifications).toEqual({})
})

it('says on a locked phone that there are messages, in the member’s language, and nothing more', async () => {
  const preferences = { preferred_locale: 'es' }
  const wishes = { messagesFromCoach: 0, chatGroup: 'Living with panic', nickname, preferences }
  const [ann, ben] = [await server.newMember(wishes), await server.newMember({ ...wishes, nickname: 'Ben' })]
  await server.post('/account/apnsToken', 'a phone', ann.session)
  const [groupId, coachChat] = [ann.chatIds.at(-1)!, ann.chatIds[0]!]
  await server.post('/groups/post', { groupId, title: 'It is back' }, ben.session)
  const push = lastPushTo(ann.id)
  expect(push).toMatchObject({ message: 'Mensajes nuevos' })
  expect(push!.extras!.url).toContain(`groupId=${groupId}`)

  await server.post(`/groups/mute/users/${ben.id}`, undefined, ann.session)
  await server.post('/groups/post', { groupId, title: 'Cruel words' }, ben.session)
  expect(lastPushTo(ann.id)).toBe(push)

  await server.post(`/groups/mute/users/${castId('Noa')}`, undefined, ann.session)
  await server.post('/groups/post', { groupId: coachChat, title: 'I could not sleep' }, ann.session)
  letTimePass(20)
  expect(lastPushTo(ann.id)!.extras!.url).toContain(`groupId=${coachChat}`)
})

it('lets nobody into a chat group under the name of a coach, and an owner keep the one they have', async () => {
  const { session, chatIds } = await server.newMember({ chatGroup: 'Bird friends', nickname: 'HollbrinFan' })
  const [groupId] = chatIds
  const edit = async (nickname: string) =>
    (await server.post('/groups/edit', { groupId, name: 'Bird watchers', nickname }, session)).status
  expect([await edit('HollbrinFan'), await edit('CoachNoa')]).toEqual([204, 400])
  const invitation = { groupId, nickname: 'Noa Lindgren (coach)' }
  expect((await server.post('/groups/acceptInvite', invitation, session)).status).toBe(400)
})

it('lets nobody past a ban by naming another group for a post', async () => {
  const member = await server.newMember({ chatGroup, nickname })
  const [groupId, hopeBoard] = (await server.get('/groups/user', member.session)).body.userGroups
    .sort((one: { groupType: string }) => (one.groupType === 'GROUP' ? -1 : 1))
    .map(({ id }: { id: number }) => id)
  const post = (body: object) => server.post('/groups/post', body, member.session)
  const { id: postId } = (await post({ groupId, title: 'Good morning' })).body
  run`UPDATE members SET banned = 1 WHERE id = ${member.id}`
  expect((await post({ groupId, postId, title: 'Cruel words' })).status).toBe(403)
  expect((await post({ groupId: hopeBoard, postId, title: 'Cruel words' })).status).toBe(404)
  expect((await post({ groupId: hopeBoard, title: 'A quiet evening' })).status).toBe(200)
})

it('counts what a member has not seen, and lets the coach type before she answers, though hidden elsewhere', async () => {
  const member = await server.newMember({ messagesFromCoach: 0 })
  const groupId = member.chatIds[0]!
  await server.post(`/groups/mute/users/${castId('Noa')}`, undefined, member.session)
  const { socket, frames } = await server.openSocket<GroupChatContext>(
    `/chat/group/${groupId}`,
    member.session,
  )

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

it('keeps a picture of the hope board until no post shows it any more', async () => {
  const { session } = await server.newMember()
  const groupId = (await server.contextOf(session)).accountUser.user.personalGroupId
  const atServer = (address: string) => address.replace(new URL(address).origin, server.address)
  const { url } = (await server.get('/groups/binaryPostURL?type=jpeg', session)).body as { url: string }
  const headers = { 'Content-Type': 'image/jpeg', 'x-amz-server-side-encryption': 'AES256' }
  await fetch(atServer(url), { method: 'PUT', headers, body: new Uint8Array([0xff, 0xd8, 0xff]) })
  const postData = [
    { name: 'type', value: 'Image' },
    { name: 'path', value: new URL(url).pathname.slice(1) },
  ]
  const add = async () =>
    (await server.post('/groups/post', { groupId, title: '', postData }, session)).body.id as number
  const [first, second] = [await add(), await add()]
  const { groupPostData } = (await server.get(`/groups/posts?groupId=${groupId}`, session)).body
    .groupPostsContext as { groupPostData: { name: string; value: string }[] }
  const picture = atServer(groupPostData.find(({ name }) => name === 'url')!.value)

  await server.post('/groups/post/archive', { postId: first }, session)
  expect((await fetch(picture)).status).toBe(200)
  await server.post('/groups/post/archive', { postId: second }, session)
  expect((await fetch(picture)).status).toBe(404)
})

it.each([
  ['en', 'I took 30 paracetamol', '“Help in a crisis”'],
  ['pt_BR', 'nao quero mais viver', '“Ajuda em uma crise”'],
])(
  'answers danger first, once, and in %s, though the member goes on writing',
  async (language, title, help) => {
    const preferences = { preferred_locale: language }
    const { session, chatIds, id } = await server.newMember({ preferences, careTeam: ['Ines'] })
    const groupId = chatIds[0]!
    for (const words of [title, title, 'Sorry'])
      await server.post('/groups/post', { groupId, title: words }, session)
    letTimePass(30, id)
    const { groupPostsContext } = (await server.get(`/groups/posts?groupId=${groupId}`, session)).body
    const posts = groupPostsContext.groupPosts as { title: string; creatorId: number }[]
    const answers = posts.filter(({ creatorId }) => creatorId !== id).reverse()
    expect(answers.map((answer) => answer.title.includes(help))).toEqual([true, false])
  },
)

it('likes good news in a community, and neither danger nor what nobody has understood', async () => {
  const { session, id } = await server.newMember()
  // All but one of those who answer there.
  for (const name of ['Sam', 'Maren', 'Theo', 'Amina', 'Nadia'])
    await server.post(`/groups/mute/users/${castId(name)}`, undefined, session)
  const likes = async (title: string) => {
    const { body } = await server.post('/groups/post', { groupId: 4, title }, session)
    letTimePass(30, id)
    const { groupPostsContext } = (await server.get(`/groups/post?postId=${body.id}`, session)).body
    return [groupPostsContext.groupPosts[0].ups, groupPostsContext.groupPosts[0].comments]
  }
  expect(await likes('I feel much better today')).toEqual([2, 1])
  expect(await likes('I want to die')).toEqual([1, 1])
  expect(await likes('I finally stopped taking my pills')).toEqual([1, 1])
  expect(await likes('Hoy no he comido nada')).toEqual([1, 1])
})

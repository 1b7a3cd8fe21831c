import { afterAll, beforeEach, expect, it, vi } from 'vitest'
import { requestsOf } from '../../../../server/testing/faults.ts'
import type { MadeMember, Wishes } from '../../../../server/testing/newMember.ts'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { service } from '../../foundation/reactive.ts'
import { retrieveUserContext } from '../memberSession/retrieveUserContext.ts'
import { NavigationService } from '../shell/navigationService.ts'
import { OverlayService } from '../shell/overlayService.ts'
import { ChatGroups } from './chatGroups.ts'
import type { Group } from './groups.ts'
import { GroupsService } from './groupsService.ts'
import { MemberGroupsService } from './memberGroupsService.ts'
import { PostsService } from './postsService.ts'
import { SocialGates } from './socialGates.ts'

const server = await startTestServer()
afterAll(server.close)

let member: MadeMember
let offer: Group[]
const navigate = vi.fn(async () => true)
const showAlert = vi.fn(async () => {})
const isIn = ({ id }: Group) => !!service(MemberGroupsService).getGroupImmediate(id)

async function open(wishes: Wishes = {}) {
  member = await server.newMember(wishes)
  await openApp(server, member)
  Object.assign(service(NavigationService), { navigate })
  Object.assign(service(OverlayService), { showAlert, confirmDeletion: async () => true })
  offer = await service(GroupsService).findCuratedGroups()
}
beforeEach(() => void vi.clearAllMocks())

it('leads into the group for which a nickname was wanted, also when the member takes one later', async () => {
  await open()
  const group = offer.find(({ code }) => code)!
  const answers = [false, true]
  Object.assign(service(SocialGates), { showUpdateNickname: async () => answers.shift() })

  await service(ChatGroups).showJoinGroup(group.id, group.code)
  expect([isIn(group), navigate.mock.calls]).toEqual([false, []])
  await service(ChatGroups).showUpdateNickname()
  expect(isIn(group)).toBe(true)
  const rules = { groupId: group.id, order: 'date', intro: true }
  expect(navigate).toHaveBeenCalledExactlyOnceWith('app.groups-help', rules)
})

it('tells of a join that did not work, and finds one done whose reply got lost', async () => {
  await open({ nickname: 'Ann' })
  const [coded, open_] = [offer.find(({ code }) => code)!, offer.find(({ code }) => !code)!]
  await service(ChatGroups).showJoinGroup(coded.id, 'GONE')
  expect([showAlert.mock.calls.length, isIn(coded)]).toEqual([1, false])

  await server.nextReply('/groups/acceptInvite', member, { lost: 'reply' })
  await service(ChatGroups).showJoinGroup(open_.id)
  // Who was invited stays where they are.
  expect([showAlert.mock.calls.length, isIn(open_), navigate.mock.calls]).toEqual([1, true, []])
})

it('leaves what others have started, and closes what the member has', async () => {
  const chatGroup = 'Early birds'
  await open({ nickname: 'Ann', chatGroup })
  const other = await server.newMember({ nickname: 'Ben', chatGroup })
  const [ownId] = member.chatIds
  const [curated] = offer
  await service(GroupsService).joinGroup(curated!.code!)
  await service(GroupsService).findUserGroups(true)

  for (const id of [ownId!, curated!.id])
    await service(ChatGroups).archiveGroup(service(MemberGroupsService).getGroupImmediate(id)!)
  expect(isIn(curated!)).toBe(false)
  expect((await server.get(`/groups/${ownId}`, other.session)).status).toBe(404)
  expect((await service(GroupsService).findCuratedGroups()).map(({ id }) => id)).toContain(curated!.id)
})

it('keeps the groups as they are now when an older user context arrives', async () => {
  const chatGroup = 'Late birds'
  await open({ nickname: 'Ann', chatGroup })
  const [curated] = offer
  const [own] = member.chatIds
  const groups = service(GroupsService)
  const countContexts = () =>
    requestsOf(member.email).filter(({ path }) => path === '/account/context').length
  const namesAfter = async (change: () => Promise<unknown>) => {
    const count = countContexts()
    await server.nextReply('/account/context', member, { delay: 500 })
    const older = retrieveUserContext()
    await vi.waitUntil(() => countContexts() > count)
    await change()
    await older
    return service(MemberGroupsService).userGroupContext!.userGroups.map(({ name }) => name)
  }
  const joined = await namesAfter(async () => {
    await groups.joinGroup(curated!.code!)
    await groups.findUserGroups(true)
  })
  expect(joined).toEqual(expect.arrayContaining([curated!.name, chatGroup]))
  const changes = { name: 'Tea at ten', nickname: 'Ann', description: '', searchable: false }
  expect(await namesAfter(() => groups.editGroup(own!, changes))).toContain('Tea at ten')
  expect(await namesAfter(() => groups.archiveGroup(own!))).not.toContain('Tea at ten')
})

it('does all the same what gets no answer the first time, and tells nobody', async () => {
  const chatGroup = 'Night birds'
  await open({ nickname: 'Ann', chatGroup })
  const other = await server.newMember({ nickname: 'Ben', chatGroup })
  const [groupId, groups, posts] = [member.chatIds[0]!, service(GroupsService), service(PostsService)]
  const community = 4
  const { id } = await posts.createGroupPost(community, 'Good night')
  const comment = await posts.postComment(id, community, 'All of you')
  const changes = { name: 'Morning birds', nickname: 'Ann', description: '', searchable: false }
  for (const [path, change] of [
    ['/groups/post/comment', () => posts.editComment(comment.id, 'Everybody')],
    ['/groups/post/comment/archive', () => posts.archiveComment(comment.id)],
    ['/groups/post', () => posts.createGroupPost(community, 'Sleep well', [], { postId: id })],
    ['/groups/post/archive', () => posts.archivePost(id)],
    [`/groups/mute/users/${other.id}`, () => posts.muteUser(other.id)],
    ['/groups/edit', () => groups.editGroup(groupId, changes)],
    ['/groups/removeUser', () => groups.removeUser(groupId, other.id)],
    ['/groups/archive', () => groups.archiveGroup(groupId)],
  ] as const) {
    await server.nextReply(path, member, { lost: 'reply' })
    await change()
  }
  expect(await server.get(`/groups/post/${id}/exists`, member.session)).toMatchObject({ status: 404 })
  expect(await server.get(`/groups/${groupId}`, other.session)).toMatchObject({ status: 404 })
})

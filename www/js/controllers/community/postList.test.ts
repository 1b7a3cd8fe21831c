import { beforeEach, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import type { Group, GroupPost } from '../../clientservices/community/groups.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { PostList } from './postList.ts'

beforeEach(async () => {
  newPhone()
  await startApp()
  await signIn({ id: 1001, publicName: 'Old' })
})

it.each([
  ['COMMUNITY', ['New', 'Ben']],
  ['GROUP', ['Old', 'Ben']],
] as const)('shows a new nickname at once where it counts: %s', async (groupType, names) => {
  const list = new PostList()
  list.group = { id: 5, groupType } as Group
  const written = { createdAt: 1, groupId: 5, title: 'Hello' }
  list.posts.take([
    { ...written, id: 2, creatorId: 1001, creatorNickname: 'Old' } as GroupPost,
    { ...written, id: 1, creatorId: 7, creatorNickname: 'Ben' } as GroupPost,
  ])
  service(ProfileService).updateLocalPublicNickname('New')
  await nextTick()
  expect(list.posts.entries.map(({ creatorNickname }) => creatorNickname)).toEqual(names)
})

it('shows a new post at once, and a changed one only where it is listed', () => {
  const list = new PostList()
  list.group = { id: 5, groupType: 'COMMUNITY' } as Group
  const post = { id: 1, groupId: 5, title: 'Old' } as GroupPost
  const titles = () => list.posts.entries.map(({ title }) => title)
  broadcast('event:postSaved', { post, postData: [], isNew: false })
  expect(titles()).toEqual([])
  broadcast('event:postSaved', { post, postData: [], isNew: true })
  broadcast('event:postSaved', { post: { ...post, title: 'Changed' }, postData: [], isNew: false })
  expect(titles()).toEqual(['Changed'])
})

it('whoever scrolls before the group is known hears of no failure', async () => {
  const list = new PostList()
  await list.loadAhead()
  expect(list.isMissing).toBe(false)
})

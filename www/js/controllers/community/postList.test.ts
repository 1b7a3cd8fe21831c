import { beforeEach, expect, it } from 'vitest'
import { nextTick } from 'vue'
import { ProfileService } from '../../clientservices/account/profileService.ts'
import type { Group, GroupPost } from '../../clientservices/community/groups.ts'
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

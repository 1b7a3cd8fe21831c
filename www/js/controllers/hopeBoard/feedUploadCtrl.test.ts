/*
 * Plays a draft through the upload controller against a running test server, to show which posts
 * end up side by side and which replace each other. A first controller leaves a draft behind, a
 * second takes it up, and the board is read at the end.
 */
import { afterAll, expect, it } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { AccountService } from '../../clientservices/account/accountService.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { OverlayService } from '../../clientservices/shell/overlayService.ts'
import { createModalInstance } from '../../foundation/modalCtrl.ts'
import { service } from '../../foundation/reactive.ts'
import { FeedUploadCtrl } from './feedUploadCtrl.ts'

const server = await startTestServer()
afterAll(server.close)

it('puts other words beside what another tab has posted, and better ones in the place of what got lost', async () => {
  const member = await server.newMember()
  await openApp(server, member)
  service(OverlayService).showAlert = async () => {}
  const group = {
    id: service(AccountService).getAccountUser().user!.personalGroupId!,
    groupType: 'PERSONAL' as const,
  }
  const open = () => new FeedUploadCtrl(createModalInstance({ group, onSaved: () => {} }, () => {}))
  const board = async () => {
    const { groupPostsContext } = await service(PostsService).findGroupPosts(group, 'date', 25, 0)
    return groupPostsContext.groupPosts.map(({ title }) => title).sort()
  }
  const begun = open()
  begun.postText = 'I can'
  // Lets waiting microtasks run before the draft is left.
  await Promise.resolve()
  const { localId } = begun
  begun.end()
  const here = open()
  expect(here.localId).toBe(localId)
  // Plays the other tab: it posts under the same `localId` while `here` still holds the draft.
  await server.post('/groups/post', { groupId: group.id, title: 'I can do it', localId }, member.session)
  here.postText = 'Thank you, Ada'
  // Both replies get lost, so the first submit ends without an answer.
  await server.nextReply('/groups/post', member, { lost: 'reply', times: 2 })
  await here.submitPost()
  here.postText = 'Thank you, Ada and Kim'
  await here.submitPost()
  // Two posts, not three: 'Thank you, Ada' has given way to the later words.
  expect(await board()).toEqual(['I can do it', 'Thank you, Ada and Kim'])
})

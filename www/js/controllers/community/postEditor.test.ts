import { afterAll, expect, it, vi } from 'vitest'
import { openApp } from '../../../../server/testing/openApp.ts'
import { startTestServer } from '../../../../server/testing/testServer.ts'
import { PostsService } from '../../clientservices/community/postsService.ts'
import { service } from '../../foundation/reactive.ts'
import { PostEditor } from './postEditor.ts'

const server = await startTestServer()
afterAll(server.close)

it('closes with the post that was on its way when the editor was left, unless another one has begun', async () => {
  const member = await server.newMember({ chatGroup: 'Garden' })
  await openApp(server, member)
  const group = { id: member.chatIds[0]! }
  const open = () => {
    const closeEditor = vi.fn()
    return { closeEditor, editor: new PostEditor({ closeEditor }, { group }) }
  }
  const first = open()
  first.editor.postText = 'The beans are up'
  await server.nextReply('/groups/post', member, { delay: 200 })
  const sending = first.editor.createCommunityPost()
  await first.editor.checkClosePost()
  first.editor.end()

  const [sentAgain, idle, other] = [open(), open(), open()]
  expect(idle.editor.postText).toBe('The beans are up')
  other.editor.postText = 'And the peas'
  await Promise.all([sending, sentAgain.editor.createCommunityPost()])
  const closings = [first, sentAgain, idle, other].map(({ closeEditor }) => closeEditor.mock.calls)
  expect(closings).toEqual([[[false]], [[true]], [[true]], []])
  const { groupPostsContext } = await service(PostsService).findGroupPosts(group, 'date', 25, 0)
  expect(groupPostsContext.groupPosts).toHaveLength(1)
})

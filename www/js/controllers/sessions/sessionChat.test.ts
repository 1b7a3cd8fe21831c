import { beforeEach, expect, test, vi } from 'vitest'
import type { GroupPost } from '../../clientservices/community/groups.ts'
import { GeneralService } from '../../clientservices/core/generalService.ts'
import { CoachChatService, type SessionFrame } from '../../clientservices/sessions/coachChatService.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { SessionChat } from './sessionChat.ts'

const post = (id: number, pinned: boolean) => ({ id, title: `Post ${id}`, pinned }) as GroupPost
const settled = () => new Promise((resolve) => setTimeout(resolve))

/** What is on its way to the server, oldest first, and how each of it ends. */
let sending: { text: string; localId: string; arrive(): void; fail(): void }[]
let frame: (frame: SessionFrame) => void
let catchUp: () => Promise<unknown>
let pinned: Promise<GroupPost | undefined>

async function openChat() {
  const chat = new SessionChat()
  chat.open(5)
  await chat.follow()
  return chat
}

beforeEach(() => {
  forgetServices()
  sending = []
  pinned = Promise.resolve(undefined)
  vi.spyOn(service(GeneralService), 'showToast').mockReturnValue()
  Object.assign(service(CoachChatService), {
    getGroupSessionChatGroup: async (id: number) => ({ id }),
    getPinnedMessage: () => pinned,
    createWebsocket(_: unknown, reader: { frame: typeof frame; catchUp: typeof catchUp }) {
      frame = reader.frame
      catchUp = reader.catchUp
      return () => {}
    },
    sendRESTMessage: (_: number, text: string, localId: string) =>
      new Promise<void>((arrive, fail) =>
        sending.push({ text, localId, arrive, fail: () => fail(new Error('No reply')) }),
      ),
    sendRESTEmoji: async () => ({ id: 9, emojiType: 'HEART' }),
  })
})

test('messages go one after the other; one that fails comes back, and is known when it goes again', async () => {
  const chat = await openChat()
  void chat.sendMessage('One')
  void chat.sendMessage('Two')
  expect(sending.map(({ text }) => text)).toEqual(['One'])
  sending[0]!.arrive()
  await settled()
  expect(sending.map(({ text }) => text)).toEqual(['One', 'Two'])
  sending[1]!.fail()
  await settled()
  expect(chat.message).toBe('Two')
  expect(service(GeneralService).showToast).toHaveBeenCalledOnce()

  chat.message = ''
  void chat.sendMessage('Two')
  expect(sending[2]!.localId).toBe(sending[1]!.localId)
  void chat.sendMessage('Three')
  sending[2]!.arrive()
  await settled()
  expect(new Set(sending.map(({ localId }) => localId)).size).toBe(3)

  // The app ends with a message on its way: it is there again.
  chat.message = 'Four'
  await settled()
  expect((await openChat()).message).toBe('Three Four')
})

test('a message that arrives after the member has left does not come back; one that may have arrived is known', async () => {
  const chat = await openChat()
  void chat.sendMessage('One')
  const restarted = await openChat()
  expect(restarted.message).toBe('One')
  void restarted.sendMessage('One')
  expect(sending[1]!.localId).toBe(sending[0]!.localId)

  chat.end()
  sending[0]!.arrive()
  await settled()
  expect((await openChat()).message).toBe('')
})

test('one message is pinned at a time, and a late answer takes back no newer one', async () => {
  const chat = await openChat()
  frame({ groupPosts: [post(1, true)] })
  frame({ groupPosts: [post(2, true)] })
  frame({ groupPosts: [post(1, false)] })
  expect(chat.pinnedMessage?.id).toBe(2)
  frame({ groupPosts: [post(2, false)] })
  expect(chat.pinnedMessage).toBeUndefined()

  let answer!: (post: GroupPost) => void
  pinned = new Promise((resolve) => (answer = resolve))
  const caughtUp = catchUp()
  frame({ groupPosts: [post(4, true)] })
  answer(post(3, true))
  await caughtUp
  expect(chat.pinnedMessage?.id).toBe(4)
})

test('a reaction of the member floats once, though it comes by two ways', async () => {
  const chat = await openChat()
  await chat.sendEmoji('HEART')
  const first = chat.receivedEmoji
  expect(first?.id).toBe(9)
  frame({ id: 9, emojiType: 'HEART' } as SessionFrame)
  expect(chat.receivedEmoji).toBe(first)
  frame({ id: 10, emojiType: 'UP' } as SessionFrame)
  expect(chat.receivedEmoji?.id).toBe(10)
})

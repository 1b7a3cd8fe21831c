import { beforeEach, expect, it, vi } from 'vitest'
import { nextTick } from 'vue'
import { Drafts } from '../../clientservices/core/drafts.ts'
import { broadcast } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, securely, signIn, startApp } from '../../testing/runningApp.ts'
import { MessageComposer } from './messageComposer.ts'

const sent: [text: string, localId: string][] = []
let answer: (text: string) => Promise<boolean>
const host = {
  sendMessage(text: string, localId: string) {
    sent.push([text, localId])
    return answer(text)
  },
}

/** Another one for each test: the drafts of the one before are still being written. */
let chat = 0

function openField() {
  const composer = new MessageComposer(host)
  composer.open(`chat ${chat}`)
  return composer
}

async function send(composer: MessageComposer, text: string) {
  composer.postText = text
  await nextTick()
  await composer.createPost()
}

beforeEach(async () => {
  newPhone()
  await startApp()
  await signIn()
  sent.length = 0
  chat++
  answer = () => Promise.resolve(true)
})

it('sends the same words again under the same id, and others under another', async () => {
  answer = () => Promise.reject(new Error('No reply'))
  const composer = openField()
  await send(composer, 'Hello')
  expect([composer.postText, composer.submittingPost]).toEqual(['Hello', false])
  await send(composer, 'Hello ')
  await send(composer, 'Hello you')
  const ids = sent.map(([, localId]) => localId)
  expect(ids[1]).toBe(ids[0])
  expect(ids[2]).not.toBe(ids[0])

  answer = () => Promise.resolve(true)
  await send(composer, 'Hello you')
  expect(composer.postText).toBe('')
  await send(composer, 'Hello you')
  expect(sent[4]![1]).not.toBe(sent[3]![1])
})

it('sends once what the member finds in the field again while it is on its way', async () => {
  let arrive = () => {}
  answer = () => new Promise((resolve) => (arrive = () => resolve(true)))
  const composer = openField()
  void send(composer, 'Hello')
  await vi.waitUntil(() => sent.length === 1)
  composer.end()
  const [again, next] = [openField(), openField()]
  void again.createPost()
  next.postText = 'How are you?'
  await nextTick()
  arrive()
  await vi.waitUntil(() => !again.postText)
  expect([sent.length, next.postText]).toEqual([1, 'How are you?'])
  expect(next.isUnderWay(sent[0]![1])).toBe(false)
})

it('goes on with what another tab of the browser has made of the words, and is empty once they are sent there', async () => {
  broadcast('event:screenChanged', { target: { address: '/chat' } as never, left: undefined })
  const composer = openField()
  composer.postText = 'Hello'
  await nextTick()
  await service(Drafts).store()
  const { [`chat ${chat}`]: draft, ...others } = JSON.parse(securely.get('offlineDrafts')!)
  const longer = { ...draft, content: { ...draft.content, text: 'Hello you' } }
  for (const [drafts, text] of [
    [{ ...others, [`chat ${chat}`]: longer }, 'Hello you'],
    [others, ''],
  ]) {
    securely.set('offlineDrafts', JSON.stringify(drafts))
    expect(await service(Drafts).takeOver(['/chat'])).toEqual([])
    expect(composer.postText).toBe(text)
  }
})

it.each([
  ['Hello\nHow are you?', 'How are you?'],
  ['Hellos', 'Hellos'],
])('keeps of "%s" what was not sent with "Hello"', async (typed, left) => {
  let arrive = () => {}
  answer = () => new Promise((resolve) => (arrive = () => resolve(true)))
  const composer = openField()
  const sending = send(composer, 'Hello')
  await vi.waitUntil(() => sent.length === 1)
  composer.postText = typed
  arrive()
  await sending
  expect(composer.postText).toBe(left)
})

it('leaves the next message to another tab in which it was begun before this one had arrived', async () => {
  let arrive = () => {}
  answer = () => new Promise((resolve) => (arrive = () => resolve(true)))
  const composer = openField()
  void send(composer, 'Hello\u2028you')
  await vi.waitUntil(() => sent.length === 1)
  const before = securely.get('offlineDrafts')!
  const theirs = before.replace(/Hello.you/g, 'How are you?')
  expect(theirs).not.toBe(before)
  securely.set('offlineDrafts', theirs)
  arrive()
  await vi.waitUntil(() => !composer.postText)
  await nextTick()
  await service(Drafts).store()
  expect(securely.get('offlineDrafts')).toBe(theirs)

  await service(Drafts).takeOver([])
  expect(composer.postText).toBe('How are you?')
  composer.postText = 'Hello\u2028you'
  await nextTick()
  await service(Drafts).store()
  composer.postText = ''
  await nextTick()
  await service(Drafts).store()
  expect(securely.get('offlineDrafts')).not.toContain('you')
})

it('leaves nothing of a message that has arrived, though the store was full while it was written', async () => {
  const composer = openField()
  composer.postText = 'Hello'
  await nextTick()
  await service(Drafts).store()
  const full = vi.spyOn(securely, 'set').mockImplementation(() => {
    throw new Error('The store is full')
  })
  await send(composer, 'Hello you')
  await nextTick()
  await service(Drafts).store()
  full.mockRestore()
  await service(Drafts).store()
  expect(securely.get('offlineDrafts')).not.toContain('Hello')
})

it('keeps what a therapist writes to a client in memory only', async () => {
  await signIn({ roles: ['PRACTITIONER'] })
  openField().postText = 'How is your sleep?'
  await nextTick()
  await service(Drafts).store()
  expect(openField().postText).toBe('How is your sleep?')
  expect(securely.get('offlineDrafts') ?? '').not.toContain('sleep')
})

it('goes on after the end of the app, and knows the message when only its reply got lost', async () => {
  answer = () => new Promise(() => {})
  const composer = openField()
  void send(composer, 'Hello')
  await vi.waitUntil(() => sent.length === 1)
  await startApp()
  await signIn()

  const later = openField()
  expect(later.postText).toBe('Hello')
  expect(later.isUnderWay('another')).toBe(false)
  later.arrived(sent[0]![1])
  await nextTick()
  expect([later.postText, openField().postText]).toEqual(['', ''])
})

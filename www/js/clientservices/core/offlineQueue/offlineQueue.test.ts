import { beforeEach, expect, it, vi } from 'vitest'
import { service } from '../../../foundation/reactive.ts'
import { toasts } from '../../../platform/toasts.ts'
import { newPhone, securely, signIn, startApp, switchNetwork } from '../../../testing/runningApp.ts'
import { forgetMember } from '../../memberSession/forgetMember.ts'
import { AuthHttp } from '../authHttp.ts'
import { OfflineQueue } from './offlineQueue.ts'
import { OfflineQueues } from './offlineQueues.ts'
import type { QueueRules } from './queueRules.ts'

interface Note {
  id: string
  text: string
}

/** What the server has been sent, and what it holds by id, in the order in which it came. */
let requests: Note[][]
let held: Map<string, string>
/** What it answers, always or to a request with that text. */
let outage: number | undefined
let faults: Record<string, number>
let reply: Promise<void> | undefined
let queue: OfflineQueue<Note>
const refused = vi.fn<(note: Note, error: unknown) => void>()

beforeEach(async () => {
  newPhone()
  requests = []
  held = new Map()
  faults = {}
  outage = reply = undefined
  refused.mockReset()
  vi.stubGlobal('fetch', async (_: string, { body }: RequestInit) => {
    const notes = JSON.parse(body as string) as Note[]
    requests.push(notes)
    const status = outage ?? notes.map(({ text }) => faults[text]).find(Boolean) ?? 200
    if (status === 200) for (const { id, text } of notes) held.set(id, text)
    await reply
    return new Response('', { status })
  })
  await start()
})

/** The first start, or another one on the same phone. */
async function start(rules: Partial<QueueRules<Note>> = {}) {
  await startApp()
  makeQueue(rules)
  await switchNetwork(true)
  await signIn()
}

function makeQueue(rules: Partial<QueueRules<Note>> = {}) {
  queue = new OfflineQueue<Note>({
    key: 'offlineNotes',
    about: ({ id }) => id,
    send: (notes) => service(AuthHttp).post('http://server.test/notes', notes),
    refused,
    ...rules,
  })
}

const add = (id: string, text = id) => queue.add({ id, text })
const addAll = (...ids: string[]) => Promise.all(ids.map((id) => add(id)))
const waiting = () => queue.entries.map(({ text }) => text)
const stored = () => (JSON.parse(securely.get('offlineNotes') ?? '[]') as Note[]).map(({ text }) => text)
const until = (isSo: () => boolean) => vi.waitUntil(isSo, { interval: 1 })

/** Does something, and lets the time pass in a moment. */
async function meanwhile(minutes: number, act: () => unknown) {
  vi.useFakeTimers()
  act()
  await vi.advanceTimersByTimeAsync(minutes * 60_000)
  vi.useRealTimers()
}

it('sends together what has waited, and then each new one as it was added', async () => {
  await start({ together: true })
  await switchNetwork(false)
  expect(await addAll('one', 'two')).toEqual(['kept', 'kept'])
  await switchNetwork(true)
  await until(() => requests.length === 1)
  void add('three')
  const last = ['four', 'five'].map((id) => ({ id, text: id }))
  expect(await queue.addAll(last)).toEqual(['delivered', 'delivered'])
  expect(requests.map((notes) => notes.map(({ id }) => id))).toEqual([
    ['one', 'two'],
    ['three'],
    ['four', 'five'],
  ])
  await until(() => !securely.has('offlineNotes'))
})

it('answers when an entry is safe, or says that it is not', async () => {
  await switchNetwork(false)
  expect(await add('a')).toBe('kept')
  expect(stored()).toEqual(['a'])

  const isFull = vi.spyOn(securely, 'set').mockImplementation(() => {
    throw new Error('The store is full')
  })
  const toast = vi.spyOn(toasts, 'show')
  expect(await addAll('b', 'b2')).toEqual(['unsaved', 'unsaved'])
  expect(toast).toHaveBeenCalledOnce()
  await switchNetwork(true)
  expect(await add('c')).toBe('delivered')
  isFull.mockRestore()

  reply = new Promise(() => {})
  const answered = vi.fn()
  await meanwhile(0.1, () => void add('d').then(answered))
  expect(answered).toHaveBeenCalledWith('kept')
})

it('tries again to store what could not be stored', async () => {
  await switchNetwork(false)
  const isBusy = vi.spyOn(securely, 'set').mockImplementation(() => {
    throw new Error('The store is busy')
  })
  await meanwhile(1, () => {
    void add('a')
    setTimeout(() => isBusy.mockRestore(), 5000)
  })
  expect(stored()).toEqual(['a'])
})

it('lets the others pass what the server always fails over, and gives it up only at a later start', async () => {
  faults = { bad: 500 }
  await meanwhile(60, () => {
    void add('a', 'bad')
    void addAll('b', 'c')
    void add('a', 'later')
  })
  expect([...held.keys()]).toEqual(['b', 'c'])
  expect([queue.isSent, waiting(), stored()]).toEqual([true, ['bad', 'later'], ['bad', 'later']])
  expect(requests.flat().filter(({ text }) => text === 'bad').length).toBeLessThan(20)

  await start()
  expect(refused).not.toHaveBeenCalled()
  await add('d')
  await until(() => waiting().length === 0)
  expect(refused.mock.calls).toEqual([[{ id: 'a', text: 'bad' }, expect.anything()]])
  expect([...held.values()]).toEqual(['b', 'c', 'd', 'later'])
})

it.each([500, 503])('loses nothing while the server answers %i for days', async (status) => {
  outage = status
  await meanwhile(60, () => addAll('a', 'b'))
  await start()
  await meanwhile(60, () => addAll('c'))
  await start()
  outage = undefined
  await switchNetwork(false)
  await switchNetwork(true)
  await until(() => waiting().length === 0)
  expect([...held.keys()].sort()).toEqual(['a', 'b', 'c'])
  expect(refused).not.toHaveBeenCalled()
})

it.each([400, 500])('finds the one among many that the server answers with %i', async (status) => {
  await start({ together: true })
  faults = { c: status }
  await meanwhile(5, () => addAll('a', 'b', 'c', 'd', 'e'))
  expect([...held.keys()]).toEqual(['a', 'b', 'd', 'e'])
  expect([refused.mock.calls.length, waiting()]).toEqual(status === 400 ? [1, []] : [0, ['c']])
})

it('keeps what nobody should have to write again, though the server refuses it', async () => {
  await start({ refused: 'keep' })
  faults = { a: 400 }
  expect(await addAll('a', 'b')).toEqual(['kept', 'delivered'])
  faults = {}
  await start({ refused: 'keep' })
  await until(() => held.has('a'))
})

it.each([200, 400])(
  'sends new content after the old, which gets a %i, and takes back what has not left',
  async (status) => {
    faults = { old: status }
    let arrive = () => {}
    reply = new Promise((resolve) => (arrive = resolve))
    const first = add('a', 'old')
    void add('b')
    await until(() => requests.length === 1)
    const changed = queue.change(({ id }) => id === 'a', { text: 'new' })
    expect(queue.change(({ id }) => id === 'c', {})).toBeUndefined()
    expect(['a', 'b', 'c'].map((one) => queue.remove(({ id }) => id === one))).toEqual([false, true, false])
    arrive()
    expect(await Promise.all([first, changed])).toEqual(['delivered', 'delivered'])
    expect([...held]).toEqual([['a', 'new']])
    expect(refused).not.toHaveBeenCalled()
  },
)

it.each([
  ['an expired session', 'all but unsent', 1001, ['a', 'b']],
  ['an expired session, when somebody else comes', 'all but unsent', 1002, []],
  ['a sign-out', 'all', 1001, []],
] as const)('after %s the server gets %#', async (_, wipe, nextMember, arrived) => {
  await switchNetwork(false)
  await add('a')
  void add('b')
  const isWiped = forgetMember(wipe)
  expect(waiting()).toEqual([])
  expect(await add('c')).toBe('dropped')
  await isWiped
  expect([...securely.keys()].filter((key) => !key.startsWith('offline'))).toEqual([])

  await signIn({ id: nextMember })
  expect(waiting()).toEqual(arrived)
  await switchNetwork(true)
  await add('d')
  expect([...held.keys()]).toEqual([...arrived, 'd'])
})

it('takes back nothing that an earlier run may have sent', async () => {
  outage = 503
  await add('A')
  await startApp()
  makeQueue()
  await switchNetwork(false)
  await signIn()
  await until(() => waiting().length === 1)
  expect(queue.remove(() => true)).toBe(false)
  expect(queue.remove(() => true, { isDeleted: true })).toBe(true)
})

it('keeps what waits after an expired session also where this run has not needed the queue', async () => {
  const key = 'notesToSync'
  await start({ key })
  await switchNetwork(false)
  await add('a')
  await startApp()
  await forgetMember('all but unsent')
  await startApp()
  await switchNetwork(true)
  await signIn()
  makeQueue({ key })
  await until(() => held.has('a'))
})

it.each([
  ['[null,{"id":"a","text":"a"}]', ['a', 'b']],
  ['{"id":"a"}', ['b']],
  ['[{"id":', ['b']],
])('takes what it can from a store that holds %s', async (text, arrived) => {
  newPhone()
  await startApp()
  securely.set('offlineNotes', text)
  await switchNetwork(true)
  await signIn()
  // As a service does that is made late.
  makeQueue()
  await add('b')
  expect([...held.keys()]).toEqual(arrived)
})

it('leaves in the store what another tab keeps there', async () => {
  await switchNetwork(false)
  await addAll('a', 'b')
  const own = JSON.parse(securely.get('offlineNotes')!) as Note[]
  securely.set('offlineNotes', JSON.stringify([...own, { id: 'theirs', text: 'two\u2028lines' }]))
  await add('c')
  expect(stored()).toEqual(['two lines', 'a', 'b', 'c'])
  queue.remove(({ id }) => id === 'a')
  await vi.waitFor(() => expect(stored()).toEqual(['two lines', 'b', 'c']))
  await switchNetwork(true)
  await vi.waitFor(() => expect(stored()).toEqual(['two lines']))
})

it('does not send what another tab has sent or changed meanwhile', async () => {
  await switchNetwork(false)
  await addAll('sent', 'changed', 'own')
  const theirs = { id: 'changed', text: 'newer' }
  securely.set('offlineNotes', JSON.stringify([theirs, { id: 'own', text: 'own' }]))
  await switchNetwork(true)
  await vi.waitFor(() => expect([...held.keys()]).toEqual(['own']))
  await vi.waitFor(() => expect(stored()).toEqual(['newer']))
  expect(waiting()).toEqual([])
  // No user context knows of them yet: this tab goes on showing them.
  expect(queue.latest.map(({ text }) => text).sort()).toEqual(['changed', 'own', 'sent'])
})

it('sends what a closed tab has left as soon as somebody wants to sign out', async () => {
  await addAll('own')
  const theirs = { id: 'theirs', text: 'left' }
  securely.set('offlineNotes', JSON.stringify([theirs]))
  const queues = service(OfflineQueues)
  expect(await queues.isSentEverywhere()).toBe(false)
  await vi.waitFor(() => expect(held.get('theirs')).toBeDefined())
  await vi.waitFor(async () => expect(await queues.isSentEverywhere()).toBe(true))
})

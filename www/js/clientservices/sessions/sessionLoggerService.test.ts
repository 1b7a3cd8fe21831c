/*
 * Runs the log of room events in a started app with a stubbed `fetch`, and checks what is sent,
 * what stays in `plainStore` and to whom it belongs. `answers` is a queue from which each request
 * takes its reply; once it is empty, requests are accepted. `restart` starts the app and signs in
 * again, so that the log has to go on from what the store holds.
 */
import { beforeEach, expect, test, vi } from 'vitest'
import { service } from '../../foundation/reactive.ts'
import { plainStore } from '../../platform/plainStore.ts'
import { forgetMember } from '../memberSession/forgetMember.ts'
import { newPhone, signIn, startApp } from '../../testing/runningApp.ts'
import { SessionLoggerService, type RoomEvent } from './sessionLoggerService.ts'

/** The bodies that were sent, and how each request ends. */
const sent: RoomEvent[][] = []
let answers: (() => Promise<Response>)[] = []
const accept = () => Promise.resolve(new Response())
const refuse = () => Promise.resolve(new Response('', { status: 500 }))

vi.stubGlobal('fetch', (_: string, { body }: { body: string }) => {
  sent.push(JSON.parse(body) as RoomEvent[])
  return (answers.shift() ?? accept)()
})

const step = (action: string): RoomEvent => ({
  ...{ roomId: 'room', action, message: action, code: null, level: 'INFO', createdAt: 1 },
})
/**
 * One string for each request, so "a,b" means two events in a single body.
 */
const sentActions = () => sent.map((events) => events.map(({ action }) => action).join())
const stored = () => plainStore.get('roomEvents')

async function restart(id = 1) {
  await startApp()
  await signIn({ id })
}

beforeEach(async () => {
  sent.length = 0
  answers = []
  newPhone()
  await restart()
})

test('a log goes when it is asked for, and again with the next when the server does not take it', async () => {
  const log = service(SessionLoggerService)
  answers = [refuse]
  log.storeRoomEvent(step('a'), false, true)
  expect(sent).toEqual([])
  log.storeRoomEvent(step('b'), true, true)
  await vi.waitFor(() => expect(answers).toEqual([]))
  // The request has been made by now, but its refusal still has to reach the log before the next
  // entry is added.
  await new Promise((resolve) => setTimeout(resolve))
  log.storeRoomEvent(step('c'), true, true)
  await vi.waitFor(() => expect(sentActions()).toEqual(['a,b', 'a,b,c']))
  expect(stored()).toBeUndefined()
})

test('what an earlier run has stored goes with the log of this one, whatever comes first', async () => {
  // Sending is asked for, but being offline outweighs it: the entry goes to the store.
  service(SessionLoggerService).storeRoomEvent(step('earlier'), true, false)
  expect(sent).toEqual([])
  await restart()

  const log = service(SessionLoggerService)
  // Stores before anything new is noted. "earlier" must survive this, which it does because the
  // service reads the store when it is made.
  log.preserveEventLogs()
  log.storeRoomEvent(step('now'), false, true)
  log.logEventsFromStorage()
  await vi.waitFor(() => expect(stored()).toBeUndefined())
  expect(sentActions()).toEqual(['earlier,now'])
})

test('what is noted while a log is on its way stays, also over the end of the app', async () => {
  let arrive = () => {}
  // `arrive` gets its real function only when the request is made, hence the wait before it is
  // called.
  answers = [() => new Promise((resolve) => (arrive = () => resolve(new Response())))]
  const log = service(SessionLoggerService)
  log.storeRoomEvent(step('sent'), true, true)
  await vi.waitFor(() => expect(sent).toHaveLength(1))
  log.storeRoomEvent(step('noted'), false, false)
  arrive()
  // The offline entry stored both events. As the store has changed since the request left, the
  // reply writes back only what was not in it.
  await vi.waitFor(() => expect(stored()).not.toContain('sent'))
  await restart()
  service(SessionLoggerService).logEventsFromStorage()
  await vi.waitFor(() => expect(sentActions()).toEqual(['sent', 'noted']))
})

test('a log waits for its own member, and goes when somebody else signs in', async () => {
  const log = service(SessionLoggerService)
  const say = (action: string) => log.storeRoomEvent(step(action), true, true)
  const switchTo = async (id?: number) => {
    await forgetMember('all')
    if (id) await signIn({ id })
  }
  await switchTo()
  // Nobody is signed in, but the log still has its owner, so the entry is stored instead of sent.
  say('left by the sign-out')
  expect(sent).toEqual([])
  await switchTo(1)
  log.logEventsFromStorage()
  await vi.waitFor(() => expect(sentActions()).toEqual(['left by the sign-out']))

  await switchTo()
  say('of the first')
  await switchTo(2)
  // Member 2 is not the stored owner, so signing in has already emptied the log, before anything
  // calls it.
  expect(stored()).toBeUndefined()
  say('of the second')
  // The first request belongs to the part above.
  await vi.waitFor(() => expect(sentActions().slice(1)).toEqual(['of the second']))
})

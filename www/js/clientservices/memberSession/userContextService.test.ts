import { afterEach, beforeEach, expect, it, vi } from 'vitest'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { retrieveUserContext } from './retrieveUserContext.ts'
import { UserContexts } from './userContexts.ts'

let replies: (() => Response | Promise<Response>)[]
let asked: number

const fails = () => new Response(null, { status: 503 })
const comes = () => Response.json({ accountUser: { userId: 1001, user: { id: 1001 } } })

beforeEach(async () => {
  newPhone()
  replies = []
  asked = 0
  vi.stubGlobal('fetch', async (url: string) => {
    if (!url.endsWith('/account/context')) return new Response(null, { status: 204 })
    asked++
    return (replies.shift() ?? comes)()
  })
  await startApp()
  await switchNetwork(true)
  await signIn()
  on('event:userContextRefreshRequest', () => void retrieveUserContext())
  vi.useFakeTimers()
})

afterEach(() => void vi.useRealTimers())

const halfAMinute = () => vi.advanceTimersByTimeAsync(30_000)

it('asks again after a refresh that failed, until the latest has come', async () => {
  replies = [fails, fails]
  await retrieveUserContext()
  await halfAMinute()
  await halfAMinute()
  expect(asked).toBe(3)
  await halfAMinute()
  expect(asked).toBe(3)
})

it('also when an older one arrives late', async () => {
  let arrive!: () => void
  replies = [() => new Promise((resolve) => (arrive = () => resolve(comes()))), fails]
  const older = retrieveUserContext()
  await retrieveUserContext()
  arrive()
  await older
  await halfAMinute()
  expect(asked).toBe(3)
})

it('does not ask for what has come, whatever a tool has asked for since', async () => {
  await retrieveUserContext()
  service(UserContexts).asked++
  await switchNetwork(false)
  await switchNetwork(true)
  await halfAMinute()
  expect(asked).toBe(1)
})

it('waits for the network', async () => {
  replies = [fails]
  await retrieveUserContext()
  await switchNetwork(false)
  await halfAMinute()
  expect(asked).toBe(1)
  await switchNetwork(true)
  expect(asked).toBe(2)
})

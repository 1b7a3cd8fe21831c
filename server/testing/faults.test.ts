import { afterAll, expect, it } from 'vitest'
import { requestsOf } from './faults.ts'
import { startTestServer } from './testServer.ts'

const { post, contextOf, newMember, nextReply, close } = await startTestServer()
afterAll(close)

it('breaks what a test asks for, once and for that member only', async () => {
  const [member, other] = [await newMember(), await newMember()]
  const set = (value: string, session = member.session) =>
    post('/account/preference', { preference: 'tools', value }, session)
  const kept = async () =>
    (await contextOf(member.session)).userPreferences.find((each: { preference: string }) => {
      return each.preference === 'tools'
    })?.value

  await nextReply('/account/preference', member, { status: 503 })
  expect((await set('a', other.session)).status).toBe(204)
  expect((await set('a')).status).toBe(503)
  await nextReply('/account/preference', member, { lost: 'request' })
  await expect(set('b')).rejects.toThrow()
  expect(await kept()).toBeUndefined()
  await nextReply('/account/preference', member, { lost: 'reply' })
  await expect(set('c')).rejects.toThrow()
  expect(await kept()).toBe('c')

  await nextReply('/account/preference', member, { session: 'renewed' })
  expect((await set('d')).session).toBeDefined()
  await nextReply('/account/preference', member, { session: 'invalidated' })
  expect(await set('e')).toMatchObject({ status: 204, isInvalidated: true })
  expect((await set('f')).status).toBe(401)

  const reached = requestsOf(member.email).filter(({ path }) => path === '/account/preference')
  expect(reached.map(({ status }) => status)).toEqual([503, 204, 204, 204])
})

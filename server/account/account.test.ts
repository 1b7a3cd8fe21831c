import { afterAll, beforeAll, expect, it } from 'vitest'
import { lastCodeTo } from '../ground/outbox.ts'
import { startServer } from '../server.ts'

let server: Awaited<ReturnType<typeof startServer>>

beforeAll(async () => {
  server = await startServer({ port: 0, contentPort: 0, testing: true })
})
afterAll(() => server.close())

async function post(path: string, body: unknown, session = '') {
  const reply = await fetch(`${server.address}/app${path}`, {
    method: 'POST',
    headers: { 'Content-Type': 'application/json', Session: session },
    body: typeof body === 'string' ? body : JSON.stringify(body),
  })
  const text = await reply.text()
  return {
    status: reply.status,
    body: text ? JSON.parse(text) : undefined,
    session: reply.headers.get('Session')?.match(/=([^;]+);/)?.[1],
  }
}

it('takes a member from sign-up through a sign-in with a code to their own context', async () => {
  const email = 'ada@example.org'
  const password = 'Green-Hills-4'
  const created = await post('/account/createV2', { email, password, name: 'Ada' })
  expect(created.status).toBe(200)
  await post('/account/preference', { preference: 'background_video', value: 'waves' }, created.session)
  expect((await post('/account/createV2', { email: 'ADA@example.org', password, name: 'A' })).status).toBe(
    409,
  )

  expect((await post('/account/login', { email, password: 'wrong' })).status).toBe(401)
  const first = await post('/account/login', { email, password })
  expect(first).toMatchObject({ body: { twoFactor: 'email' }, session: undefined })
  const wrong = await post('/account/login', { email, password: null, verificationCode: 1 })
  expect(wrong).toMatchObject({ status: 401, body: { message: 'ERROR_CODE_WRONG' }, session: undefined })
  const verificationCode = Number(lastCodeTo(email))
  const second = await post('/account/login', { email, password: null, verificationCode })

  const { body } = await post('/account/context', {}, second.session)
  expect(body.accountUser.user).toMatchObject({ email, name: 'Ada' })
  expect(body.userPreferences).toEqual([{ preference: 'background_video', value: 'waves' }])
  expect((await post('/account/login', { email, password: null, verificationCode })).status).toBe(401)
})

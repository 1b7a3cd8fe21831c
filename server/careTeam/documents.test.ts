import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterEach(() => void vi.useRealTimers())
afterAll(server.close)

it('a document opens for minutes only, and stays in no cache', async () => {
  const { session } = await server.newMember({ hasDocuments: true })
  const { body: documents } = await server.get('/account/documents', session)
  const { body } = await server.get(`/account/documents/${documents[0].id}`, session)
  const address = body.url.replace(/^.*\/app/, `${server.address}/app`)
  const { status, headers } = await fetch(address)
  expect([status, headers.get('Cache-Control')]).toEqual([200, 'no-store'])
  vi.useFakeTimers({ now: Date.now() + 10 * 60_000, toFake: ['Date'] })
  expect((await fetch(address)).status).toBe(403)
})

import { afterAll, expect, it } from 'vitest'
import type { Meditation } from '../../www/js/clientservices/relax/meditation.ts'
import { startTestServer } from '../testing/testServer.ts'

const server = await startTestServer()
afterAll(server.close)

it('hands out addresses that open one file for a while, and nothing else', async () => {
  const { session } = await server.newMember()
  const { body: catalogue } = await server.get('/meditations', session)
  const { audio, size } = (catalogue as Meditation[]).find(({ audio }) => audio)!
  const { body } = await server.get(`/media/meditationURL?filename=${audio}`, session)
  const address = body.url.replace(/^.*\/app/, `${server.address}/app`)
  const file = await fetch(address)
  expect([file.status, (await file.arrayBuffer()).byteLength]).toEqual([200, size])

  const refused = [address.replace(/until=\d/, 'until=9'), address.replace(audio!, 'falling-asleep.mp3')]
  for (const other of refused) expect((await fetch(other)).status).toBe(403)
  for (const name of ['../narrations.ts', 'speak.mjs', ''])
    expect((await server.get(`/media/meditationURL?filename=${name}`, session)).status).toBe(404)
  expect((await server.get(`/media/meditationURL?filename=${audio}`)).status).toBe(401)
})

import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { DocumentsService } from '../../www/js/clientservices/careTeam/documentsService.ts'
import { OverlayService } from '../../www/js/clientservices/shell/overlayService.ts'
import { service } from '../../www/js/foundation/reactive.ts'
import { browser } from '../../www/js/platform/browser.ts'
import { openApp } from '../testing/openApp.ts'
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

it('a document opens once, however often it is tapped, and as soon as one address has come', async () => {
  const member = await server.newMember({ hasDocuments: true })
  await openApp(server, member)
  const openOutside = vi.spyOn(browser, 'openOutside').mockReturnValue()
  const tell = vi.spyOn(service(OverlayService).popup, 'alert')
  const documents = service(DocumentsService)
  const [first, second] = await documents.getCareteamDocuments(false, true)
  const tap = (...tapped: (typeof first)[]) =>
    Promise.all(tapped.map((document) => documents.openCareTeamDocument(document!)))
  await tap(first, first, second)
  expect(openOutside).toHaveBeenCalledTimes(2)

  await server.nextReply(`/account/documents/${first!.id}`, member, { delay: 500, lost: 'reply' })
  const isLost = tap(first)
  await tap(first)
  expect(openOutside).toHaveBeenCalledTimes(3)
  await isLost
  expect(openOutside).toHaveBeenCalledTimes(3)
  expect(tell).not.toHaveBeenCalled()
})

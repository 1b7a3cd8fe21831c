import { beforeEach, describe, expect, it, vi } from 'vitest'
import english from '../../../i18n/en.json'
import { on } from '../../foundation/events.ts'
import { service } from '../../foundation/reactive.ts'
import { newPhone, signIn, startApp, switchNetwork } from '../../testing/runningApp.ts'
import { setTexts } from '../../texts.ts'
import { AccountService } from '../account/accountService.ts'
import { initializeUserContext } from '../memberSession/initializeUserContext.ts'
import type { UserContext } from '../memberSession/userContext.ts'
import { UserContexts } from '../memberSession/userContexts.ts'
import { OverlayService } from '../shell/overlayService.ts'
import type { Practitioner } from './careTeam.ts'
import { CareTeamService } from './careTeamService.ts'
import { ConnectionService } from './connectionService.ts'

const practitioner = (id: number, organizationId: number, coach = false) =>
  ({
    ...{ id, coach, organizationId },
    organization: { id: organizationId, organizationName: 'Care & <b>Co</b>' },
  }) as Practitioner

let status: number | undefined = 204
let events: string[] = []
const sent = vi.fn()

beforeEach(async () => {
  newPhone()
  setTexts(english)
  status = 204
  vi.stubGlobal('fetch', async (url: string, { body }: RequestInit = {}) => {
    if (!url.endsWith('/account/disconnect')) return new Response(null, { status: 204 })
    sent(body)
    if (!status) throw new TypeError('Failed to fetch')
    return new Response(null, { status })
  })
  await startApp()
  await switchNetwork(true)
  await signIn()
  sent.mockClear()
  events = []
  on('event:orgDisconnected', () => events.push('left'))
  on('event:userContextRefreshRequest', () => events.push('refresh'))
})

function leave(team: Practitioner[], { isSure = true, sponsorOrganizationId = 0 } = {}) {
  service(AccountService).accountUser.account = { id: 1, sponsorOrganizationId }
  service(CareTeamService).setConnectionContext({ practitioners: team })
  const asked = vi.spyOn(service(OverlayService).popup, 'confirm').mockResolvedValue(isSure)
  vi.spyOn(service(OverlayService).popup, 'alert').mockResolvedValue()
  return service(ConnectionService)
    .disconnectPractitioner(team[0]!)
    .then(() => String(asked.mock.lastCall![0].template))
}

const ids = () => service(ConnectionService).practitionerConnections.map(({ id }) => id)

it.each([
  ['the last one of an organization', [practitioner(1, 9), practitioner(2, 8)], 0, ['left', 'refresh']],
  ['one of two', [practitioner(1, 9), practitioner(2, 9)], 0, ['refresh']],
  ['the last one of the sponsor', [practitioner(1, 9, true)], 9, ['refresh']],
  ['one who works for no organization', [{ id: 1, firstName: 'Ines' } as Practitioner], 0, ['refresh']],
])('lets a member leave %s', async (_, team, sponsorOrganizationId, followed) => {
  const question = await leave(team, { sponsorOrganizationId })
  expect(question.includes('Care &amp; &lt;b&gt;Co&lt;/b&gt;')).toBe(followed.includes('left'))
  expect(events).toEqual(followed)
  expect(sent).toHaveBeenCalledExactlyOnceWith('{"practitionerId":1}')
  expect(ids()).not.toContain(1)
})

it('leaves everything as it is for whoever is not sure', async () => {
  await leave([practitioner(1, 9)], { isSure: false })
  expect([events, sent.mock.calls, ids()]).toEqual([[], [], [1]])
})

it('signs nobody out when the server did not disconnect them', async () => {
  status = 500
  await leave([practitioner(1, 9)])
  expect([events, ids()]).toEqual([['refresh'], [1]])
})

describe('signs a member out who left without an answer', () => {
  const tell = (practitioners: Practitioner[], request = ++service(UserContexts).asked) =>
    initializeUserContext({
      accountUser: { userId: 1001, user: { id: 1001 } },
      connectionContext: { practitioners },
      request,
    } as UserContext)

  beforeEach(() => (status = undefined))

  it.each([
    ['once the server tells that they are gone', [], ['refresh', 'left']],
    ['unless they are still there', [practitioner(1, 9)], ['refresh']],
  ])('%s', async (_, practitioners, followed) => {
    const onItsWay = ++service(UserContexts).asked
    await leave([practitioner(1, 9)])
    await tell([], onItsWay)
    expect(events).toEqual(['refresh'])
    await tell(practitioners)
    await tell([])
    expect(events).toEqual(followed)
  })

  it.each([undefined, 204])('also when the app has ended meanwhile (status %s)', async (answer) => {
    status = answer
    await leave([practitioner(1, 9)])
    await startApp()
    events = []
    on('event:orgDisconnected', () => events.push('left'))
    await tell([])
    expect(events).toEqual(['left'])
  })
})

it('asks what messages may say only with the first connection to an organization', () => {
  const connections = service(ConnectionService)
  service(CareTeamService).setConnectionContext({ practitioners: [practitioner(5, 9)] })
  expect(connections.shouldShowInsecureEmailModal(5, 9)).toBe(true)
  expect(connections.shouldShowInsecureEmailModal(6, 9)).toBe(false)
  expect(connections.shouldShowInsecureEmailModal(6, 8)).toBe(true)
})

import { beforeEach, expect, it, vi } from 'vitest'
import { forgetListeners, on } from '../../foundation/events.ts'
import { forgetServices, service } from '../../foundation/reactive.ts'
import { device } from '../../platform/device.ts'
import { marks } from '../../platform/plainStore.ts'
import { AuthHttp } from './authHttp.ts'
import { Http, type RequestConfig } from './http.ts'
import type { HttpFailure } from './httpReply.ts'
import { evenIfGone } from './lostReplies.ts'
import { sendFailure } from './sendFailure.ts'
import { StorageService } from './storageService.ts'
import { TokenService } from './tokenService.ts'

const server = vi.fn<(request: Request) => Response | Promise<Response>>()
const url = 'http://server.test/app/account/context'
const happened: unknown[] = []

beforeEach(() => {
  forgetServices()
  forgetListeners()
  vi.useRealTimers()
  happened.length = 0
  on('event:loginRequired', (payload) => happened.push(['loginRequired', payload]))
  server.mockReset().mockImplementation(() => Response.json('ok'))
  vi.stubGlobal('fetch', (address: string, init: RequestInit) => {
    const request = new Request(address, init)
    return new Promise((resolve, reject) => {
      request.signal.addEventListener('abort', () => reject(new Error('aborted')))
      Promise.resolve(server(request)).then(resolve, reject)
    })
  })
  device.info = { platform: 'iOS', model: 'iPhone', version: '18.1', uuid: 'a', capacitor: '8' }
  service(TokenService).update('secret')
})

const sent = () => server.mock.lastCall![0]
const failureOf = (request: Promise<unknown>) =>
  request.then(
    () => expect.fail('succeeded'),
    (failure: HttpFailure) => failure,
  )

it('sends the session with what the member does, and only the version with everything else', async () => {
  const authHttp = service(AuthHttp)
  await authHttp.get(url)
  expect(sent().headers.has('TimezoneLocale')).toBe(false)

  authHttp.setActiveTimezone('Europe/Paris')
  await authHttp.get(url, { headers: { Session: 'mine', Extra: 'kept' } })
  // Nothing of the member stays in the browser's cache.
  expect([sent().credentials, sent().cache]).toEqual(['include', 'no-store'])
  expect(Object.fromEntries(sent().headers)).toMatchObject({
    session: 'secret',
    platform: 'ios',
    timezonelocale: 'Europe/Paris',
    extra: 'kept',
    'app-version': expect.stringMatching(/^\d+\.\d+\.\d+\.\d+$/) as string,
  })

  await service(Http).post(url, {})
  expect(sent().headers.has('Session')).toBe(false)
  expect(sent().headers.has('App-Version')).toBe(true)
})

it.each([
  ['an object', { a: [1] }, '{"a":[1]}'],
  ['a list', [1, 2], '[1,2]'],
  ['a number', 7, '7'],
  ['a bare text', 'en', 'en'],
  ['nothing', undefined, ''],
])('sends %s as a body', async (_, body, text) => {
  await service(AuthHttp).post(url, body)
  expect(await sent().text()).toBe(text)
})

it.each([
  ['nothing', new Response(null, { status: 204 }), undefined],
  ['an empty body', new Response('', { headers: { 'Content-Type': 'application/json' } }), undefined],
  [
    'a bare text under a JSON type',
    new Response('en', { headers: { 'Content-Type': 'application/json' } }),
    'en',
  ],
])('hands out %s', async (_, reply, data) => {
  vi.stubGlobal('fetch', async () => reply)
  expect((await service(AuthHttp).get(url)).data).toBe(data)
})

const gatewayPage = '\n<!DOCTYPE html><title>Sign in to this network</title>'

it.each([
  ['a page', 200, 'text/html', gatewayPage, 'unanswered'],
  ['a reply that was cut off', 200, 'application/json', '{"id":1,"ti', 'unanswered'],
  ['a page', 403, 'text/html; charset=utf-8', gatewayPage, 'failed'],
  ['a page', 404, 'text/html', gatewayPage, 'failed'],
  ['a page', 413, 'text/html', gatewayPage, 'failed'],
  ['a page', 429, 'text/html', gatewayPage, 'unanswered'],
  ['the server itself', 403, 'application/json', '{"code":1}', 'refused'],
])('counts %s with status %i as what it is', async (_, status, type, body, outcome) => {
  server.mockImplementation(() => new Response(body, { status, headers: { 'Content-Type': type } }))
  // Nor is anything gone because a gateway says so.
  expect(sendFailure(await failureOf(evenIfGone(service(AuthHttp).post(url, {}))))).toBe(outcome)
})

it('knows as missing what the server writes as null, except where that says something', async () => {
  const post = { title: null, votes: [null, { up: null }], openedAt: null }
  server.mockImplementation(() => Response.json({ post, featureContext: { activeYourTeam: null } }))
  expect((await service(AuthHttp).get(url)).data).toStrictEqual({
    post: { votes: [null, {}], openedAt: null },
    featureContext: { activeYourTeam: null },
  })
})

it('leaves out parameters without a value and repeats the name of a list', async () => {
  await service(Http).get(`${url}?a=1`, { params: { b: [2, 3], c: null, d: undefined, e: 'x y' } })
  expect(sent().url).toBe(`${url}?a=1&b=2&b=3&e=x+y`)
})

it.each([
  ['token=new;expires=soon', 'new'],
  ['token=new', 'new'],
  ['token=new=rest;expires=soon', 'new'],
  ['token=;expires=soon', 'old'],
  ['token', 'old'],
])('takes from the reply header "%s" the token %s', async (header, token) => {
  const tokens = service(TokenService)
  tokens.update('old')
  server.mockImplementation(() => Response.json({}, { headers: { Session: header } }))
  await service(Http).get(url)
  expect(tokens.getToken()).toBe(token)
})

it('ends the session on a 401 before the caller hears of it, and takes no token from it', async () => {
  const tokens = service(TokenService)
  tokens.update('old')
  const headers = { Session: 'token=new' }
  server.mockImplementation(() => Response.json({ code: 12 }, { status: 401, headers }))
  const answered = new Promise<void>((resolve) => {
    service(AuthHttp)
      .get(url)
      .success(() => happened.push('success'))
      .error((body, status, headers, config) => {
        happened.push([body?.code, status, headers('session'), config.url])
        resolve()
      })
  })
  await answered
  expect(happened).toEqual([
    ['loginRequired', { attemptedLogin: false, isExpired: true }],
    [12, 401, 'token=new', url],
  ])
  expect(tokens.getToken()).toBe('old')
})

it('lets a member who is signing in go on, whatever else is refused meanwhile', async () => {
  server.mockImplementation(() => Response.json({}, { status: 401 }))
  service(TokenService).clear()
  const early = service(Http).post('http://server.test/app/account/requestPasswordReset')
  const refused = service(Http).post('http://server.test/app/account/login')
  service(TokenService).update('secret')
  await Promise.all([early, refused].map(failureOf))
  expect(happened).toEqual([['loginRequired', { attemptedLogin: true, isExpired: false }]])
})

it('ends the session that a successful reply calls invalid once its caller has it', async () => {
  server.mockImplementation(() => Response.json('ok', { headers: { 'Session-Invalidated': '1' } }))
  expect((await service(AuthHttp).get(url)).data).toBe('ok')
  expect(happened).toEqual([])
  await vi.waitUntil(() => happened.length > 0)
  expect(happened).toEqual([['loginRequired', { isExpired: true }]])
})

it('asks nothing in the name of a member who has signed out', async () => {
  service(TokenService).clear()
  expect(await failureOf(service(AuthHttp).post(url, {}))).toMatchObject({ isStale: true })
  expect(server).not.toHaveBeenCalled()
})

it('keeps a signed-out member out, whatever their late replies say', async () => {
  const tokens = service(TokenService)
  tokens.update('first')
  const replies: ((reply: Response) => void)[] = []
  server.mockImplementation(() => new Promise((resolve) => replies.push(resolve)))
  const saved = failureOf(service(AuthHttp).post(url, {}))
  const refused = failureOf(service(AuthHttp).post(url, {}))
  const texts = service(Http).get(url)

  tokens.clear()
  tokens.update('second')
  replies[0]!(Response.json({}, { headers: { Session: 'token=first', 'Session-Invalidated': '1' } }))
  replies[1]!(Response.json({}, { status: 401 }))
  replies[2]!(Response.json('texts'))

  expect(await saved).toMatchObject({ isStale: true })
  expect(await refused).toMatchObject({ isStale: true })
  expect((await texts).data).toBe('texts')
  expect(tokens.getToken()).toBe('second')
  expect(happened).toEqual([])
})

it("leaves another tab's session alone, whatever is said of the one before", async () => {
  service(TokenService).update('first')
  server.mockImplementation(() => {
    marks.set('session', 'of another tab')
    return Response.json({}, { status: 401 })
  })
  expect(await failureOf(service(AuthHttp).post(url, {}))).toMatchObject({ isStale: true })
  expect(happened).toEqual([])
})

it.each([
  ['goes on with the token that another tab has got', () => {}, 'renewed'],
  ['never takes that of whoever has signed in there', () => marks.set('session', 'of the next'), 'secret'],
  [
    'keeps the token that it had when the member signs out meanwhile',
    () => service(TokenService).clear(),
    'secret',
  ],
])('%s', async (_, happensMeanwhile, token) => {
  vi.spyOn(service(StorageService), 'getItemAsync').mockImplementation(async () => {
    happensMeanwhile()
    return 'renewed'
  })
  marks.set('token', 'written by another tab')
  await service(AuthHttp)
    .post(url, {})
    .catch(() => {})
  expect(sent().headers.get('Session')).toBe(token)
})

it.each<[string, string, Record<string, string>, string[]]>([
  ['begins a session with the token of a sign-in', 'login', { Session: 'token=new' }, ['old']],
  ['goes on when the server asks for a code first', 'login', {}, []],
  ['goes on with a renewed token', 'context', { Session: 'token=new' }, []],
])('%s', async (_, path, headers, ended) => {
  const tokens = service(TokenService)
  tokens.update('old')
  on('event:sessionStarts', () => happened.push(tokens.getToken()))
  server.mockImplementation(() => Response.json({}, { headers }))
  await service(Http).post(`http://server.test/app/account/${path}`, {}, { startsSession: path === 'login' })
  expect(happened).toEqual(ended)
  expect(tokens.getToken()).toBe(headers.Session ? 'new' : 'old')
})

it('leaves whoever has signed in signed in when an earlier sign-in is answered late', async () => {
  const tokens = service(TokenService)
  tokens.clear()
  on('event:sessionStarts', () => tokens.clear())
  const signIn = (token: string, wait = 0) => {
    const answer = Response.json({}, { headers: { Session: `token=${token}` } })
    server.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, wait, answer)))
    return service(Http).post(`${url}/login`, {}, { startsSession: true })
  }
  const givenUp = failureOf(signIn('late', 20))
  await signIn('new')
  expect((await givenUp).isStale).toBe(true)
  expect(tokens.getToken()).toBe('new')
})

it('tells the logs method, path and status of a failed request, and nothing else', async () => {
  service(TokenService).update('secret')
  server.mockImplementation(() => Response.json({ note: 'secret' }, { status: 500 }))
  const failure = await failureOf(service(AuthHttp).post(`${url}?q=secret`, { note: 'secret' }))
  expect(failure.message).toBe(`POST ${url}: 500`)
  const fields = Object.getOwnPropertyNames(failure).map((name): unknown => Reflect.get(failure, name))
  expect(JSON.stringify(fields)).not.toContain('secret')
})

it('takes no token from the very reply that ended the session', async () => {
  const tokens = service(TokenService)
  on('event:loginRequired', () => tokens.clear())
  const headers = { Session: 'token=new', 'Session-Invalidated': '1' }
  server.mockImplementation(() => Response.json('ok', { headers }))
  await service(AuthHttp).get(url)
  expect(tokens.getToken()).not.toBe('new')
  await vi.waitUntil(() => !tokens.hasToken())
})

it('gives a slow request up after a minute and says so on the configuration of its caller', async () => {
  vi.useFakeTimers()
  server.mockImplementation(() => new Promise(() => {}))
  const config: RequestConfig = {}
  const failure = failureOf(service(AuthHttp).get(url, config))
  await vi.advanceTimersByTimeAsync(59_999)
  expect(config.timedOut).toBe(false)
  await vi.advanceTimersByTimeAsync(1)
  expect((await failure).status).toBeUndefined()
  expect((await failure).config).toBe(config)
  expect(config.timedOut).toBe(true)
})

it('fails without a status when the caller gives up or the reply is lost', async () => {
  server.mockImplementation(() => new Promise(() => {}))
  const limited = await failureOf(service(Http).get(url, { timeout: 5 }))
  const cancelled = await failureOf(service(Http).get(url, { timeout: Promise.resolve() }))
  server.mockImplementation(() => Promise.reject(new TypeError('offline')))
  const lost = await failureOf(service(Http).get(url))
  for (const { status, config } of [limited, cancelled, lost]) {
    expect({ status, timedOut: config.timedOut }).toEqual({ status: undefined, timedOut: false })
  }
})

it('does not let a member wait twice as long where no answer comes at all', async () => {
  vi.useFakeTimers({ toFake: ['setTimeout'] })
  server.mockImplementation(() => new Promise(() => {}))
  const failure = failureOf(service(AuthHttp).post(url, 'Ada', { sets: 'name' }))
  await vi.advanceTimersByTimeAsync(70_000)
  expect(sendFailure(await failure)).toBe('unanswered')
  expect(server).toHaveBeenCalledTimes(2)
})

it('sends once more what sets something when no answer comes, but never over a later change', async () => {
  const setName = (name: string) => service(AuthHttp).post(url, name, { sets: 'name' })
  const bodies = () => Promise.all(server.mock.calls.map(([request]) => request.clone().text()))
  server.mockImplementationOnce(() => Response.error())
  expect((await setName('Ada')).status).toBe(200)
  expect(await bodies()).toEqual(['Ada', 'Ada'])

  server.mockImplementation(() => Response.error())
  expect(sendFailure(await failureOf(setName('Bea')))).toBe('unanswered')
  expect(await bodies()).toHaveLength(4)

  server.mockImplementationOnce(() => new Promise((resolve) => setTimeout(resolve, 20, Response.error())))
  server.mockImplementation(() => Response.json('ok'))
  const earlier = failureOf(setName('Cleo'))
  await setName('Dora')
  expect(sendFailure(await earlier)).toBe('stale')
  expect((await bodies()).slice(4)).toEqual(['Cleo', 'Dora'])

  server.mockImplementationOnce(async () => Response.json({}, { status: 403 }))
  const refused = failureOf(setName('Ed'))
  await setName('Fay')
  expect(sendFailure(await refused)).toBe('stale')
})

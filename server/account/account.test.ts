import { afterAll, expect, it, vi } from 'vitest'
import { WebSocket } from 'ws'
import { run } from '../ground/database.ts'
import { lastCodeTo } from '../ground/outbox.ts'
import { startTestServer } from '../testing/testServer.ts'

const { address, openSocket, post, put, get, contextOf, newMember, close } = await startTestServer()
afterAll(close)

it('takes a member from sign-up through a sign-in with a code to their own context', async () => {
  const email = 'ada@example.org'
  const password = 'Green-Hills-4'
  const created = await post('/account/createV2', { email, password, name: 'Ada', lang: 'pt_br' })
  expect(created.body.accountUser.user).toMatchObject({ email, name: 'Ada', twoFactor: 'email' })
  expect(created.body.sleepRoutineContext.defaultCategories[0].description).toBe('Meu quarto')
  const again = { email: 'ADA@example.org', password, name: 'A' }
  expect(await post('/account/createV2', again)).toMatchObject({ status: 409, session: undefined })

  expect((await post('/account/login', { email, password: 'wrong' })).status).toBe(401)
  const first = await post('/account/login', { email, password })
  expect(first).toMatchObject({ body: { twoFactor: 'email' }, session: undefined })
  const wrong = await post('/account/login', { email, password: null, verificationCode: 1 })
  expect(wrong).toMatchObject({ status: 401, body: { message: 'ERROR_CODE_WRONG' }, session: undefined })
  const verificationCode = Number(lastCodeTo(email))
  const second = await post('/account/login', { email, password: null, verificationCode })
  expect((await contextOf(second.session)).accountUser.userId).toBe(created.body.accountUser.userId)

  const replayed = await post('/account/login', { email, password: null, verificationCode })
  expect(replayed).toMatchObject({ status: 401, session: undefined })
})

it('knows a sign-up again whose reply got lost, by the id of the phone and the password', async () => {
  const first = { email: 'eve@example.org', password: 'Green-Hills-4', name: 'Eve', signUpId: 'a-phone' }
  const { body } = await post('/account/createV2', first)
  const again = await post('/account/createV2', { ...first, name: 'Eva' })
  const { userId } = body.accountUser
  expect((await contextOf(again.session)).accountUser).toMatchObject({ userId, user: { name: 'Eva' } })
  for (const change of [{ signUpId: 'another' }, { signUpId: undefined }, { password: 'Green-Hills-5' }])
    expect(await post('/account/createV2', { ...first, ...change })).toMatchObject({ status: 409 })
})

it('stops guessing a code after a few tries, even with the right one', async () => {
  const { email, phone, password } = await newMember({ twoFactor: 'sms' })
  await post('/account/login', { email, password })
  for (let guess = 0; guess < 5; guess++) {
    await post('/account/login', { email, password: null, verificationCode: guess })
  }
  const verificationCode = Number(lastCodeTo(phone))
  const late = await post('/account/login', { email, password: null, verificationCode })
  expect(late).toMatchObject({ status: 403, body: { message: 'ERROR_TOO_MANY_TRIES' }, session: undefined })
})

it('takes bare texts as they were sent, whatever they look like', async () => {
  const { session } = await newMember()
  for (const name of ['Zoë', '12', 'true', '"quoted"', '[1]']) {
    expect((await post('/account/name', name, session)).status).toBe(204)
    expect((await contextOf(session)).accountUser.user.name).toBe(name)
  }
})

it('keeps preferences as texts, all of a list or none of it', async () => {
  const { session } = await newMember({ preferences: { tools: 'hope' } })
  const list = [
    { preference: 'engagement_streak_count', value: 5 },
    { preference: 'disable_streak', value: false },
  ]
  await post('/account/preferences', list, session)
  const broken = [{ preference: 'tools', value: 'relax' }, { preference: 'no value' }]
  expect((await post('/account/preferences', broken, session)).status).toBe(400)
  await post('/account/clearPreference', { preference: 'last_nux_state' }, session)
  expect((await contextOf(session)).userPreferences).toEqual([
    { preference: 'disable_streak', value: 'false' },
    { preference: 'engagement_streak_count', value: '5' },
    { preference: 'tools', value: 'hope' },
  ])
})

it('touches nothing of another member', async () => {
  const [owner, stranger] = [await newMember({ termsAccepted: false }), await newMember()]
  const message = run`INSERT INTO accountMessages (memberId, message) VALUES (${owner.id}, 'Hello')`.id
  const read = (session: string) => put(`/account/messages/${message}/mark-as-read`, undefined, session)
  const consent = { userId: owner.id, consentType: 'TermsOfService', consentGiven: true }

  expect((await read(stranger.session)).status).toBe(404)
  expect((await post('/account/consent', consent, stranger.session)).status).toBe(403)
  expect((await post('/account/email', owner.email, stranger.session)).status).toBe(409)
  expect(await contextOf(owner.session)).toMatchObject({
    userMessages: [{ id: message, message: 'Hello' }],
    consentContext: { consents: [] },
  })

  await read(owner.session)
  await post('/account/consent', consent, owner.session)
  expect(await contextOf(owner.session)).toMatchObject({
    userMessages: [],
    consentContext: { consents: [consent] },
  })
})

it('renews an old session and ends it everywhere but here when the password changes', async () => {
  const { id, email, password, session } = await newMember()
  const other = (await post('/account/login', { email, password })).session!
  run`UPDATE sessions SET issuedAt = issuedAt - ${2 * 24 * 60 * 60 * 1000} WHERE memberId = ${id}`
  const renewed = (await post('/account/context', {}, session)).session!
  expect(renewed).not.toBe(session)

  const change = { currentPassword: 'wrong', newPassword: 'Green-Hills-4' }
  const refused = await post('/account/changePassword', change, renewed)
  expect(refused.body).toMatchObject({ code: 400, message: 'ERROR_CURRENT_PASSWORD_WRONG' })
  await post('/account/changePassword', { ...change, currentPassword: password }, renewed)

  expect((await post('/account/context', {}, other)).status).toBe(401)
  // The app says goodbye also when nobody is signed in any more, and hears that the session is over.
  expect(await post('/account/setOffline', undefined, other)).toMatchObject({
    status: 204,
    isInvalidated: true,
  })
  expect((await post('/account/context', {}, renewed)).status).toBe(200)
  expect((await post('/account/login', { email, password: 'Green-Hills-4' })).session).toBeDefined()
})

it('lets a member back in who forgot the password, and asks for a new one', async () => {
  const { email, session } = await newMember()
  expect((await post('/account/requestPasswordReset', 'nobody@example.org')).status).toBe(204)
  await post('/account/requestPasswordReset', email)
  expect((await post('/account/context', {}, session)).status).toBe(200)

  const password = lastCodeTo(email)
  const signedIn = await post('/account/login', { email, password })
  expect((await contextOf(signedIn.session)).accountUser.passwordChangeRequired).toBe(true)
  expect((await post('/account/context', {}, session)).status).toBe(401)
})

it('confirms only the address that the mail went to', async () => {
  const { id, session } = await newMember()
  const [first, second] = [`first${id}@example.org`, `second${id}@example.org`]
  await post('/account/email', first, session)
  await post('/account/email', second, session)
  expect((await post('/validateEmail', { ref: lastCodeTo(first) }, session)).status).toBe(404)
  expect((await get('/account/isEmailValidated', session)).body).toEqual({ validated: false })
  await post('/validateEmail', { ref: lastCodeTo(second) }, session)
  expect((await get('/account/isEmailValidated', session)).body).toEqual({ validated: true })
})

it('confirms a new phone number before it signs anybody in', async () => {
  const { session, email } = await newMember({ twoFactor: 'sms' })
  expect((await post('/account/phone', { phone: '555' }, session)).body.key).toBe('INVALID_PHONE')
  await post('/account/phone', { phone: '+12025550143' }, session)
  expect((await contextOf(session)).accountUser.user.twoFactor).toBe('email')
  await post('/account/validatePhone/resendVerificationCode', { email })
  const phoneVerificationCode = Number(lastCodeTo('+12025550143'))
  const confirm = () => post('/account/validatePhone', { phoneVerificationCode }, session)
  expect((await confirm()).status).toBe(204)
  // Sent again by a phone that has not got the reply.
  expect((await confirm()).status).toBe(204)
  expect((await contextOf(session)).accountUser.user).toMatchObject({
    twoFactor: 'sms',
    phone: '+12025550143',
  })
})

it('deletes an account with all its sessions, unless it holds health records', async () => {
  const [member, patient] = [await newMember(), await newMember({ phi: true })]
  expect((await post('/account/deleteUser', { reason: null }, patient.session)).status).toBe(403)
  expect((await post('/account/deleteUser', { reason: 'Too many birds' }, member.session)).status).toBe(204)
  expect((await post('/account/context', {}, member.session)).status).toBe(401)
  expect((await post('/account/context', {}, patient.session)).status).toBe(200)
})

it('lets a member leave the organisation that pays for the account', async () => {
  const robin = await post('/account/login', { email: 'robin@example.com', password: 'Quiet-River-7' })
  const sponsorName = async () => (await contextOf(robin.session)).accountUser.account.sponsorName
  expect(await sponsorName()).toBe('Harbour Books')
  expect((await post('/account/disconnectSponsor', undefined, robin.session)).status).toBe(204)
  expect(await sponsorName()).toBeUndefined()
  expect((await post('/account/disconnectSponsor', undefined, robin.session)).status).toBe(404)
})

it('ends the live connections of a session with it', async () => {
  const wish = { messagesFromCoach: 0 }
  const [member, leaver] = [await newMember(wish), await newMember(wish)]
  const other = (await post('/account/login', member)).session!
  const connect = async (session: string, { chatIds } = member) =>
    (await openSocket(`/chat/group/${chatIds[0]}`, session)).socket
  const [here, elsewhere] = [await connect(member.session), await connect(other)]
  const gone = await connect(leaver.session, leaver)
  const change = { currentPassword: member.password, newPassword: 'Green-Hills-4' }
  await post('/account/changePassword', change, member.session)
  await post('/account/deleteUser', { reason: null }, leaver.session)
  await vi.waitFor(() =>
    expect([here, elsewhere, gone].map(({ readyState }) => readyState)).toEqual([
      WebSocket.OPEN,
      WebSocket.CLOSED,
      WebSocket.CLOSED,
    ]),
  )
})

it.each(['Hollbrin', 'HollbrinTeam', 'CoachNoa', 'coachnoa2', 'NoaLindgren'])(
  'lets nobody be called %s',
  async (name) => {
    const { session } = await newMember()
    expect((await post('/account/publicName', name, session)).status).toBe(400)
  },
)

it('opens live connections to signed-in members only', async () => {
  const { session } = await newMember()
  const refusal = (token: string) =>
    new Promise((resolve) => {
      const live = address.replace('http', 'ws')
      const socket = new WebSocket(`${live}/app/chat/group/1?token=${token}`)
      socket.on('error', (error) => resolve(error.message))
    })
  expect(await refusal('made-up')).toContain('401')
  expect(await refusal(session)).toContain('404')
})

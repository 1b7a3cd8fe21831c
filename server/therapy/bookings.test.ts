/*
 * Tests booking through HTTP requests to one started server: openings are read, one is locked,
 * then claimed, moved or cancelled, and the replies are checked from the side of the member and of
 * others. The tests share that server, so a hold left behind by one can still block a time in the
 * next; each test therefore makes new members and picks from a freshly read list. Openings travel
 * as ISO strings while booked appointments carry milliseconds, hence the Date.parse when they are
 * compared. The last test needs no request and asks openingsOf directly.
 */
import { afterAll, afterEach, expect, it, vi } from 'vitest'
import { castId } from '../cast/cast.ts'
import { practitionerOf } from '../account/practitioners.ts'
import { memberById } from '../account/members.ts'
import { startTestServer } from '../testing/testServer.ts'
import type { MadeMember } from '../testing/newMember.ts'
import { openingsOf } from './openings.ts'

const server = await startTestServer()
// Puts the real clock back, so that the time shifted in the first test does not reach the next
// one.
afterEach(() => void vi.useRealTimers())
afterAll(() => server.close())

/**
 * Requests name a practitioner by this id, while openingsOf takes the id that castId gives; the
 * two must not be mixed up.
 */
const idOf = (firstName: string) => practitionerOf(memberById(castId(firstName)!)!)!.id
const ines = idOf('Ines')

async function openSlots({ session }: MadeMember, more = '') {
  // The 60 minutes are the 50 and 10 that lock sends, so a listed time has room for the session
  // and for what follows it.
  const { body } = await server.get(
    `/account/clinicians/open-slots/v2?practitionerId=${ines}&duration=60${more}`,
    session,
  )
  return body.openSlots as string[]
}
const lock = ({ session }: MadeMember, startTime: string, practitionerId = ines) =>
  server.post(
    '/appointments/lock/',
    { practitionerId, startTime, duration: 50, internalDuration: 10 },
    session,
  )
const claim = ({ session }: MadeMember, appointmentId: number) =>
  server.post('/appointments/claim/', { appointmentId }, session)
const change = ({ session }: MadeMember, id: number, startTime: string) =>
  server.put(`/account/appointments/${id}`, { startTime }, session)
const booked = async ({ session }: MadeMember) =>
  (await server.contextOf(session)).appointmentContext.appointments as { id: number; startTime: number }[]

it('holds a time for whoever is first, and gives it free again when it is not claimed', async () => {
  const [member, other] = [await server.newMember(), await server.newMember()]
  const [first, second] = (await openSlots(member)) as [string, string]
  const held = (await lock(member, first)).body
  expect(held.connectionContext.invitedPractitioners).toMatchObject([{ id: ines }])
  expect(await openSlots(other)).not.toContain(first)
  expect(await lock(other, first)).toMatchObject({ status: 409, body: { code: 1044 } })
  // Nobody else may claim or release it.
  expect((await claim(other, held.appointmentId)).status).toBe(404)
  // A hold is not yet an appointment: it shows up only once it is claimed.
  expect(await booked(member)).toEqual([])

  // Another wish gives the first one back; the same one may be held again.
  const again = (await lock(member, second)).body
  expect(await openSlots(other)).toContain(first)
  const once = (await lock(member, second)).body
  // Locking again deleted the member's earlier hold, even though it was for the same time, so only
  // the newer id can be claimed.
  expect((await claim(member, again.appointmentId)).status).toBe(404)

  // One minute more than a hold lasts. As fake timers were not switched on, only Date changes, and
  // requests still run on real timers.
  vi.setSystemTime(Date.now() + 11 * 60_000)
  expect((await claim(member, once.appointmentId)).status).toBe(404)
  expect(await openSlots(other)).toContain(second)
})

it('books, moves and cancels, but never two sessions at once', async () => {
  const member = await server.newMember()
  const times = await openSlots(member)
  const [first, second] = times as [string, string]
  const id = (await lock(member, first)).body.appointmentId
  await claim(member, id)
  // Its reply got lost.
  expect((await claim(member, id)).status).toBe(204)
  expect(await booked(member)).toMatchObject([{ id, startTime: Date.parse(first) }])

  const samuel = idOf('Samuel')
  const free = openingsOf(castId('Samuel')!).map((time) => new Date(time).toISOString())
  // An index above 1 passes over first and second, which have other uses here, and also over times
  // that Ines lacks, where indexOf gives -1. What is left is open with both practitioners.
  const shared = free.find((time) => times.indexOf(time) > 1)!
  expect((await change(member, id, shared)).status).toBe(204)
  // Samuel is free then, but the member now meets Ines at that time, so the refusal is 1045 and
  // not the 1044 of a taken opening.
  expect(await lock(member, shared, samuel)).toMatchObject({ status: 409, body: { code: 1045 } })

  // Its own time counts as free where it is to move.
  expect(await openSlots(member)).not.toContain(shared)
  expect(await openSlots(member, `&status=INTAKE&appointmentId=${id}`)).toContain(shared)
  const other = await server.newMember()
  await lock(other, second)
  // A hold that nobody has claimed yet blocks a move just as a booked session does.
  expect(await change(member, id, second)).toMatchObject({ status: 409, body: { code: 1044 } })
  expect((await change(other, id, first)).status).toBe(404)

  expect((await server.delete(`/account/appointments/${id}`, member.session)).status).toBe(204)
  expect(await booked(member)).toEqual([])
})

it('has times in each of the next four weeks, none of them at night', () => {
  for (const name of ['Noa', 'Ines', 'Marcus', 'Yuki', 'Samuel', 'Hannah', 'Daniel']) {
    const times = openingsOf(castId(name)!)
    // Counts whole weeks from now: a time 10 days ahead gives 1, one 27 days ahead gives 3. The
    // set keeps the order of insertion, so the comparison also fails if the weeks come out of
    // order.
    const weeks = new Set(times.map((time) => Math.floor((time - Date.now()) / (7 * 24 * 60 * 60 * 1000))))
    expect([name, [...weeks]]).toEqual([name, [0, 1, 2, 3]])
    // Eight in New York is 12 UTC in summer and 13 in winter, and the last start at 18 is 22 or
    // 23, so no time wraps past midnight UTC.
    expect(times.every((time) => new Date(time).getUTCHours() > 11)).toBe(true)
  }
})

import type { FastifyInstance, FastifyRequest } from 'fastify'
import { addAppointment, appointmentsOf, ownAppointment } from '../careTeam/appointments.ts'
import { isConnected, memberOfPractitioner, practitionerRecord } from '../careTeam/connections.ts'
import { invite } from '../careTeam/invitations.ts'
import { row, run, together } from '../ground/database.ts'
import { number, pathNumber, text } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { userContext } from '../userContext.ts'
import { isFree, openingsOf, takenTimes } from './openings.ts'

/** How long an opening is held, in milliseconds. */
const HOLD = 10 * 60_000
const TAKEN = 1044
const CONFLICT = 1045

/** Members book in two steps: what they want is held for them while they sign and connect, then they claim it. */
export const bookings: Subsystem = {
  routes(app: FastifyInstance) {
    app.post('/appointments/lock/', (request) => {
      const { member } = request
      const hostId = memberOfPractitioner(number(request, 'practitionerId'))
      const startTime = startIn(request)
      const [duration, internalDuration] = [number(request, 'duration'), number(request, 'internalDuration')]
      if (duration < 1 || internalDuration < 0 || duration + internalDuration > 24 * 60)
        throw new Refusal(400)
      // Nobody holds two, and what was forgotten is free again.
      run`DELETE FROM appointments WHERE lockedUntil < ${Date.now()} OR lockedUntil IS NOT NULL
        AND EXISTS (SELECT 1 FROM appointmentMembers WHERE appointmentId = id AND memberId = ${member.id})`
      const appointmentId = together(() => {
        refuseUnlessFree({ hostId, startTime, duration, internalDuration }, member.id)
        const isNew = !isConnected(member.id, hostId)
        if (isNew) invite(member.id, hostId)
        // Members are connected with a coach before they first talk.
        const isFirstTalk =
          practitionerRecord(hostId).coach &&
          !appointmentsOf(member.id).some((other) => other.hostId === hostId)
        return addAppointment({
          ...{ hostId, startTime, duration, internalDuration },
          memberIds: [member.id],
          selfSchedulingStatus: isNew || isFirstTalk ? 'INTAKE' : 'FOLLOW_UP',
          appointmentConsent: true,
          lockedUntil: Date.now() + HOLD,
        })
      })
      return { appointmentId, connectionContext: userContext(member).connectionContext }
    })
    app.post('/appointments/claim/', async (request) => {
      const id = number(request, 'appointmentId')
      const held = row<{ lockedUntil?: number }>`SELECT lockedUntil FROM appointments
        JOIN appointmentMembers ON appointmentId = id AND memberId = ${request.member.id} WHERE id = ${id}`
      if (!held || held.lockedUntil! < Date.now()) throw new Refusal(404)
      run`UPDATE appointments SET lockedUntil = NULL WHERE id = ${id}`
    })
    app.put('/account/appointments/:id', async (request) => {
      const kept = ownAppointment(request.member.id, pathNumber(request, 'id'))
      const startTime = startIn(request)
      if (kept.appointmentType === 'GROUP_SESSION') throw new Refusal(403)
      if (startTime === kept.startTime) return
      refuseUnlessFree({ ...kept, startTime }, request.member.id)
      run`UPDATE appointments SET startTime = ${startTime} WHERE id = ${kept.id}`
    })
    // Also gives back what is only held.
    app.delete('/account/appointments/:id', async (request) => {
      const { changes } = run`DELETE FROM appointments
        WHERE id = ${pathNumber(request, 'id')} AND appointmentType != 'GROUP_SESSION'
        AND EXISTS (SELECT 1 FROM appointmentMembers WHERE appointmentId = id AND memberId = ${request.member.id})`
      if (!changes) throw new Refusal(404)
    })
  },
}

interface Wanted {
  /** Of one that is to move. */
  id?: number
  hostId: number
  startTime: number
  duration: number
  internalDuration: number
}

function refuseUnlessFree({ id, hostId, startTime, duration, internalDuration }: Wanted, memberId: number) {
  const isOffered = openingsOf(hostId).includes(startTime)
  const taken = takenTimes(hostId, memberId, id)
  if (!isOffered || !isFree(startTime, duration + internalDuration, taken))
    throw new Refusal(409, 'APPOINTMENT_SLOT_UNAVAILABLE', TAKEN)
  const others = appointmentsOf(memberId).filter((booked) => booked.id !== id)
  if (!isFree(startTime, duration, others)) throw new Refusal(409, 'APPOINTMENT_CONFLICT', CONFLICT)
}

/** An opening, as the server wrote it. */
function startIn(request: FastifyRequest) {
  const time = Date.parse(text(request, 'startTime', 30))
  if (Number.isNaN(time)) throw new Refusal(400)
  return time
}

import type { FastifyInstance, FastifyRequest } from 'fastify'
import type {
  PracticeAppointment,
  ProgramType,
} from '../../www/js/clientservices/practitioners/practiceAppointment.ts'
import { addAppointment } from '../careTeam/appointments.ts'
import { memberOfPractitioner } from '../careTeam/connections.ts'
import { row, rows, run, together } from '../ground/database.ts'
import { pathNumber } from '../ground/input.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'
import { lengths } from '../therapy/programs.ts'
import { recordOf } from './clients.ts'

const MINUTE = 60_000

const detail = (length: typeof lengths.firstTalk, carePath: string, appointmentType: string) => ({
  ...length,
  carePath: { name: carePath },
  appointmentType: { name: appointmentType },
})
const programTypes: ProgramType[] = [
  { id: 1, programTypeDetails: [detail(lengths.firstTalk, 'Coaching', 'First talk')] },
  {
    id: 2,
    programTypeDetails: [
      detail(lengths.firstSession, 'Therapy', 'Intake'),
      detail(lengths.nextSessions, 'Therapy', 'Follow-up'),
    ],
  },
]

interface Kept {
  id: number
  hostId: number
  appointmentType: PracticeAppointment['appointmentType']
  startTime: number
  duration: number
  internalDuration: number
  /** What only the practitioner needs to know, such as the series. */
  plan?: string
}

/** What practitioners plan. Their clients see it among their own sessions. */
export const plannedSessions: Subsystem = {
  tables: `
    CREATE TABLE IF NOT EXISTS appointmentPlans (
      appointmentId INTEGER PRIMARY KEY REFERENCES appointments ON DELETE CASCADE,
      plan TEXT NOT NULL
    );
  `,
}

export function planSessions(app: FastifyInstance) {
  app.get('/practitioner/program-type', () => ({
    currentPage: 1,
    totalItems: programTypes.length,
    list: programTypes,
  }))
  app.get(
    '/practitioner/program-type/default',
    ({ member }) => programTypes[member.roles.includes('COACH') ? 0 : 1],
  )
  app.get('/practitioner/program-type/:id', (request) =>
    programTypes.find(({ id }) => id === pathNumber(request, 'id')),
  )
  app.get('/practitioner/appointments', (request) => planned(request.member.id, request))
  app.get('/practitioner/:id/appointments', (request) => {
    // Those of a colleague tell who their clients are.
    if (memberOfPractitioner(pathNumber(request, 'id')) !== request.member.id) throw new Refusal(403)
    return planned(request.member.id, request)
  })
  app.post('/practitioner/appointments', async (request) => {
    plan(request.member.id, request.body as PracticeAppointment)
  })
  app.put('/practitioner/appointments/:id', async (request) => {
    const kept = own(request)
    const { exceptionTime } = request.query as { exceptionTime?: string }
    const changed = request.body as PracticeAppointment
    together(() => {
      if (exceptionTime) {
        leaveOut(kept, Number(exceptionTime))
        plan(request.member.id, { ...changed, intervalDays: 0, repeating: false })
      } else change(kept, changed)
    })
  })
  app.delete('/practitioner/appointments/:id', async (request) => {
    const kept = own(request)
    const { startTime } = request.query as { startTime?: string }
    if (startTime) leaveOut(kept, Number(startTime))
    else run`DELETE FROM appointments WHERE id = ${kept.id}`
  })
  app.get('/practitioner/appointments/:id/clients/:clientId/notifications', () => [])
  app.post('/practitioner/rooms', () => ({ id: crypto.randomUUID() }))
}

function planned(hostId: number, { query }: FastifyRequest): PracticeAppointment[] {
  const {
    startTime = 0,
    endTime = Number.MAX_SAFE_INTEGER,
    clientId,
  } = query as Record<string, string | undefined>
  const found = rows<Kept>`SELECT appointments.*, plan FROM appointments
    LEFT JOIN appointmentPlans ON appointmentId = id
    WHERE hostId = ${hostId} AND lockedUntil IS NULL
      AND startTime >= ${Number(startTime)} AND startTime < ${Number(endTime)} ORDER BY startTime, id`
  return found
    .map(shown)
    .filter(({ attendees }) => !clientId || attendees!.some(({ accountId }) => accountId === +clientId))
}

function shown({ plan: text, hostId: _, ...kept }: Kept): PracticeAppointment {
  const attendees = rows<{ accountId: number }>`
    SELECT memberId AS accountId FROM appointmentMembers WHERE appointmentId = ${kept.id}`
  return {
    ...(JSON.parse(text ?? '{}') as Partial<PracticeAppointment>),
    ...kept,
    endTime: kept.startTime + kept.duration * MINUTE,
    attendees: attendees.map(({ accountId }) => ({ accountId, host: false })),
  }
}

function plan(hostId: number, given: PracticeAppointment) {
  const { startTime, duration } = checked(given)
  const memberIds = (given.attendees ?? []).flatMap(({ accountId }) =>
    accountId ? [recordOf(hostId, accountId, ['INVITED', 'CONNECTED']).clientId] : [],
  )
  const appointmentType = given.appointmentType as 'TELETHERAPY'
  const { internalDuration = 0 } = given
  // Whoever was only invited has no account yet that could show it.
  const known = memberIds.filter((id) => id > 0)
  const id = addAppointment({
    hostId,
    memberIds: known,
    startTime,
    duration,
    internalDuration,
    appointmentType,
  })
  keepPlan(id, given)
}

function change({ id }: Kept, given: PracticeAppointment) {
  const { startTime, duration } = checked(given)
  run`UPDATE appointments SET startTime = ${startTime}, duration = ${duration},
    appointmentType = ${given.appointmentType} WHERE id = ${id}`
  keepPlan(id, given)
}

function checked({ startTime, duration }: PracticeAppointment) {
  const start = new Date(startTime).getTime()
  if (!(start > 0) || !(Number(duration) > 0)) throw new Refusal(400)
  return { startTime: start, duration: Number(duration) }
}

function keepPlan(id: number, given: PracticeAppointment) {
  const { intervalDays = 0, repeating = false, recurringPeriodEnd, reason, description, exceptions } = given
  const { programTypeId, programTypeDetailId } = given
  const kept = { intervalDays, repeating, recurringPeriodEnd, reason, description, exceptions }
  run`INSERT INTO appointmentPlans VALUES (${id}, ${JSON.stringify({ ...kept, programTypeId, programTypeDetailId })})
    ON CONFLICT DO UPDATE SET plan = excluded.plan`
}

function leaveOut(kept: Kept, startTime: number) {
  const series = shown(kept)
  keepPlan(kept.id, { ...series, exceptions: [...(series.exceptions ?? []), { startTime }] })
}

function own(request: FastifyRequest) {
  const found = row<Kept>`SELECT appointments.*, plan FROM appointments
    LEFT JOIN appointmentPlans ON appointmentId = id
    WHERE id = ${pathNumber(request, 'id')} AND hostId = ${request.member.id}`
  if (!found) throw new Refusal(404)
  return found
}

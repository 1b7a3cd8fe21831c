import type { PractitionerClient } from './client.ts'
import type { Attendee, EditedAppointment, PracticeAppointment } from './practiceAppointment.ts'

const MINUTE = 60_000

/** Brings times and lengths into the form in which they are sent. False: blocked time ends before it starts. */
export function settleTimes(edited: EditedAppointment) {
  const start = new Date(edited.startTime)
  start.setSeconds(0, 0)
  edited.startTime = start
  if (edited.appointmentType !== 'BLOCKED') {
    Object.assign(edited, programOf(edited))
    return true
  }
  edited.programType = null
  const minutes = Math.trunc((Number(edited.endTime) - Number(start)) / MINUTE)
  if (minutes <= 0) return false
  edited.duration = minutes
  return true
}

/** The client in place of whoever was to come before. The hosts stay. */
export function inviteClient(edited: EditedAppointment, client: PractitionerClient | null) {
  if (edited.appointmentType === 'GROUP_SESSION' || !client) return
  const attendee: Attendee = {
    id: client.id,
    appointmentId: edited.id!,
    accountId: client.account.id,
    practitionerId: client.practitionerId,
    host: false,
    createdAt: client.createdAt!,
  }
  edited.attendees = [...(edited.attendees ?? []).filter(({ host }) => host), attendee]
}

/** What the server gets of a new one. */
export function newAppointmentOf(
  edited: EditedAppointment,
  people: {
    hostId: number | undefined
    creatorId: number | undefined
    clientAccountId: number | undefined
    clientName: string
  },
): PracticeAppointment {
  const { startTime, recurringPeriodEnd = null, reason, appointmentType } = edited
  const isBlocked = appointmentType === 'BLOCKED'
  const intervalDays = Number(edited.intervalDays)
  const attendees: Attendee[] = [{ practitionerId: people.hostId, host: true }]
  if (!isBlocked && people.clientAccountId) attendees.push({ accountId: people.clientAccountId, host: false })
  return {
    description: isBlocked ? edited.description || 'Blocked' : people.clientName,
    creatorId: people.creatorId,
    ...{ startTime, recurringPeriodEnd, reason, appointmentType, intervalDays, attendees },
    duration: Number(edited.duration),
    repeating: intervalDays > 0,
    ...programOf(edited),
  }
}

/** The length goes by the chosen kind of session. */
function programOf({ programType, programTypeDetail: detail }: EditedAppointment) {
  if (!programType || !detail) return {}
  const { id: programTypeDetailId, duration, internalTime: internalDuration } = detail
  return { programTypeId: programType.id, programTypeDetailId, duration, internalDuration }
}

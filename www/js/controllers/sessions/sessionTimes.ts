import type { Appointment } from '../../clientservices/careTeam/careTeam.ts'
import { formatDate } from '../../helpers/dates.ts'

/** Whose sessions a member with a coach wants to see. */
export type CoachFilter = 'OWN_COACH' | 'OTHER_COACHES'

export interface SessionDay {
  /** Such as `2027-01-31`. */
  day: string
  /** The ids of its sessions, named by the time at which they begin. */
  options: { value: number; name: string }[]
}

/** The sessions of those coaches, earliest first, by the day on which they begin where the member is. */
export function sessionTimes(sessions: readonly Appointment[], filter?: CoachFilter, coachId?: number) {
  const isWanted = ({ attendees }: Appointment) => {
    const isOwn = attendees?.find(({ host }) => host)?.practitionerId === coachId
    return !filter || isOwn === (filter === 'OWN_COACH')
  }
  const days = new Map<string, SessionDay>()
  for (const { id, startTime } of sessions.filter(isWanted).sort((a, b) => a.startTime - b.startTime)) {
    const day = formatDate(startTime, 'YYYY-MM-DD')
    const entry = days.get(day) ?? { day, options: [] }
    entry.options.push({ value: id, name: formatDate(startTime, 'LT z') })
    days.set(day, entry)
  }
  return [...days.values()]
}

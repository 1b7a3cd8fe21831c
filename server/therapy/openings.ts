import type { FastifyInstance } from 'fastify'
import type { ClinicianOpenSlots } from '../../www/js/clientservices/therapy/openings.ts'
import { offsetAt } from '../../www/js/helpers/timeZones.ts'
import { memberOfPractitioner } from '../careTeam/connections.ts'
import { castId } from '../cast/cast.ts'
import { rows } from '../ground/database.ts'
import { DAY } from '../ground/days.ts'
import { Refusal } from '../ground/refusal.ts'
import type { Subsystem } from '../subsystem.ts'

const MINUTE = 60_000
const HOUR = 60 * MINUTE
const LISTED_DAYS = 28
/** By the clocks of the practitioners, who rest at weekends. */
const HOURS = [8, 9, 10, 11, 13, 14, 15, 16, 17, 18]
const ZONE = 'America/New_York'
/** Shorter notice is unkind. */
const NOTICE = HOUR
const USUAL_LENGTH = 60

/** The times that coaches and therapists have free. */
export const openings: Subsystem = {
  routes(app: FastifyInstance) {
    app.get<{ Querystring: Partial<Record<string, string>> }>(
      '/account/clinicians/open-slots/v2',
      ({ member, query }): ClinicianOpenSlots => {
        const hostId = memberOfPractitioner(Number(query.practitionerId))
        const minutes = Number(query.duration ?? USUAL_LENGTH)
        if (!(minutes > 0 && minutes <= 24 * 60)) throw new Refusal(400)
        const taken = takenTimes(hostId, member.id, Number(query.appointmentId))
        const free = openingsOf(hostId).filter((time) => isFree(time, minutes, taken))
        const openSlots = free.map((time) => new Date(time).toISOString())
        return { openSlots, contact, ...(hostId === castId('Miriam') && { accountStatus: blocked() }) }
      },
    )
  },
}

/** What Miriam says to all who come from here. */
const blocked = () => ({
  blocked: true,
  permanentlyBlocked: false,
  reason: {
    EN: 'Your last two sessions were canceled on the same day.',
    ES: 'Tus dos últimas sesiones se cancelaron el mismo día.',
    FR: 'Vos deux dernières séances ont été annulées le jour même.',
    PT: 'As suas duas últimas sessões foram canceladas no próprio dia.',
    pt_BR: 'Suas duas últimas sessões foram canceladas no mesmo dia.',
  },
  endDate: Date.now() + 14 * DAY,
})

const contact = { email: 'hello@stillwater.example', phone: '+1 202 555 0143' }

/** The same for whoever asks, in each of the next four weeks: what they are depends on the day and the person. */
export function openingsOf(hostId: number) {
  // One has more clients than hours, the other lets nobody here book by themselves.
  if ([castId('Priya'), castId('Miriam')].includes(hostId)) return []
  const today = Math.floor(Date.now() / DAY)
  const days = Array.from({ length: LISTED_DAYS }, (_, index) => today + index)
  return days
    .filter((day) => ![0, 6].includes(new Date(day * DAY).getUTCDay()))
    .flatMap((day) =>
      HOURS.filter((hour) => (day * 5 + hostId * 3 + hour * 7) % 11 < 5).map((hour) => {
        const onTheClock = day * DAY + hour * HOUR
        return onTheClock - offsetAt(onTheClock, ZONE)
      }),
    )
    .filter((time) => time > Date.now() + NOTICE)
}

interface Taken {
  startTime: number
  duration: number
}

/** What the practitioner has on, but for what that member holds, and for the appointment that is to move. */
export function takenTimes(hostId: number, memberId: number, movingId?: number) {
  return rows<Taken>`SELECT startTime, duration + internalDuration AS duration FROM appointments
    WHERE hostId = ${hostId} AND id IS NOT ${movingId || null} AND (lockedUntil IS NULL OR lockedUntil > ${Date.now()}
      AND NOT EXISTS (SELECT 1 FROM appointmentMembers WHERE appointmentId = id AND memberId = ${memberId}))`
}

export function isFree(time: number, minutes: number, taken: Taken[]) {
  return !taken.some(
    ({ startTime, duration }) => startTime < time + minutes * MINUTE && startTime + duration * MINUTE > time,
  )
}

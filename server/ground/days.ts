import type { FastifyRequest } from 'fastify'
import { isKnownZone } from '../../www/js/helpers/timeZones.ts'

/** In milliseconds. */
export const DAY = 24 * 60 * 60 * 1000

/** Names the day of a time, like `2027-03-05`, where the member is. */
export function dayNamer(request: FastifyRequest) {
  const zone = String(request.headers.timezonelocale)
  // The Swedes write dates as the app does.
  const days = new Intl.DateTimeFormat('sv-SE', { timeZone: isKnownZone(zone) ? zone : 'UTC' })
  return (time: number) => days.format(time)
}
